/** Why a page doesn't get what it asked for, in the words that web apps for Zano know. */
export class CompanionRefusal extends Error {}

/** Whether the engine could not decode the comment: strangers may have encrypted it for others, or sent plain bytes. */
export function isUnreadableZanoComment(comment: string): boolean {
  return comment.includes('\uFFFD');
}

/** Whether the engine could not decode the comment's bytes: then nobody should see it. */
export function isUnreadableZanoComment(comment: string): boolean {
  return comment.includes('\uFFFD');
}

/** Whether a look at the clipboard brings up no question of the browser. */
export async function mayReadUnasked(): Promise<boolean> {
  const permission = await navigator.permissions.query({ name: 'clipboard-read' as PermissionName });
  return permission.state === 'granted';
}

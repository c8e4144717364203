/** Whether the user has granted the permission. */
export function isGranted(request: Promise<void>): Promise<boolean> {
  return request.then(
    () => true,
    () => false,
  );
}

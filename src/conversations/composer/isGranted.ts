/** Whether the user has allowed what they were asked for. */
export function isGranted(request: Promise<void>): Promise<boolean> {
  return request.then(
    () => true,
    () => false,
  );
}

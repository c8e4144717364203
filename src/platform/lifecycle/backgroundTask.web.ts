/*
 * Does nothing, since only iOS needs such a task.
 */
import type { BackgroundTask } from './backgroundTask';

export const backgroundTask: BackgroundTask = { begin() {}, end() {} };

/*
 * Lets a session register one of the caller's devices with its push token, or remove that device
 * again; 'fcm' is the only third argument accepted.
 */
import * as v from 'valibot';
import { registerDevice, removeDevice } from '../../messaging/pushes.ts';
import { id, text } from '../arguments.ts';
import { forSession, type Handlers } from '../operation.ts';

export const pushes: Handlers<'chat'> = {
  enablePushNotifications: forSession([id, text, v.literal('fcm')], ({ site, caller }, device, token) =>
    registerDevice(site, caller, device, token),
  ),
  disablePushNotifications: forSession([id], ({ site, caller }, device) =>
    removeDevice(site, caller, device),
  ),
};

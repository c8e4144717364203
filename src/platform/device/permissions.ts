import type { Rationale } from 'react-native';

export type AndroidPermission =
  | 'BLUETOOTH_CONNECT'
  | 'CALL_PHONE'
  | 'CAMERA'
  | 'READ_CONTACTS'
  | 'READ_EXTERNAL_STORAGE'
  | 'WRITE_EXTERNAL_STORAGE';

/** Android's runtime permissions. Elsewhere there is nothing to ask, and everything counts as granted. */
export interface Permissions {
  areGranted(names: AndroidPermission[]): Promise<boolean>;
  /** Asks the user. The rationale is for a single permission: Android shows it when it explains the request. */
  request(names: AndroidPermission[], rationale?: Rationale): Promise<boolean>;
}

export const permissions: Permissions = {
  areGranted: async () => true,
  request: async () => true,
};

import type { Rationale } from 'react-native';

export type AndroidPermission =
  | 'BLUETOOTH_CONNECT'
  | 'CALL_PHONE'
  | 'CAMERA'
  | 'READ_CONTACTS'
  | 'READ_EXTERNAL_STORAGE'
  | 'WRITE_EXTERNAL_STORAGE';

/** Android's runtime permissions. On other systems all of them count as granted. */
export interface Permissions {
  areGranted(names: AndroidPermission[]): Promise<boolean>;
  /** Asks the user. A single permission can have a rationale, which Android may show. */
  request(names: AndroidPermission[], rationale?: Rationale): Promise<boolean>;
}

export const permissions: Permissions = {
  areGranted: async () => true,
  request: async () => true,
};

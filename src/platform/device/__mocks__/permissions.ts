import type { AndroidPermission, Permissions } from '../permissions';

/** The permissions that the user has granted. */
export const grantedPermissions = new Set<AndroidPermission>();
/** The permissions that the user grants when asked. */
export const permissionsToGrant = new Set<AndroidPermission>();

const areGranted = async (names: AndroidPermission[]) => names.every((name) => grantedPermissions.has(name));

export const permissions = {
  areGranted,
  request: jest.fn<Promise<boolean>, Parameters<Permissions['request']>>((names) => {
    for (const name of names.filter((each) => permissionsToGrant.has(each))) {
      grantedPermissions.add(name);
    }
    return areGranted(names);
  }),
} satisfies Permissions;

import { randomUUID } from '../../platform/device/randomUUID';
import { credentials } from '../../platform/storage/credentials';

/**
 * By which the service knows this installation, whoever uses it. It lies with the credentials, which no backup takes to
 * another phone. `former` is the id that an earlier version has kept elsewhere.
 */
export async function installationId(name: string, former: string | undefined): Promise<string> {
  const known = await credentials.read(name);
  if (known) {
    return known;
  }
  const id = former ?? randomUUID();
  await credentials.write(name, id);
  return id;
}

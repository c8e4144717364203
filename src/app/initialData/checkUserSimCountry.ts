import { runInAction } from 'mobx';
import { sim } from '../../platform/calls/sim';
import { getCoreClient } from '../session/coreClient';
import { StoreAwareModel } from '../stores/StoreAwareModel';

/** Notes where the phone is and where its SIM card comes from. What can't be told now stays as it was. */
export async function checkUserSimCountry(): Promise<void> {
  const { simCountry } = StoreAwareModel.stores.userStore;
  try {
    const [current, home] = await Promise.all([
      sim.getCurrentCountry().then((country) => country ?? askServiceForCountry()),
      sim.getHomeCountry(),
    ]);
    runInAction(() => {
      simCountry.home = home?.toUpperCase() || simCountry.home;
      simCountry.current = current?.toUpperCase() || simCountry.current;
    });
  } catch {
    // Fallback: the countries stay as they were.
  }
}

/** iOS doesn't tell which network the phone is in. */
async function askServiceForCountry(): Promise<string> {
  const { LocationService } = await getCoreClient();
  return (await LocationService.getUserLocation()).country_code;
}

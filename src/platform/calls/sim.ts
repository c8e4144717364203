import { getIsoCountryCodeAsync } from 'expo-cellular';
import { Linking } from 'react-native';
import { kalvoraNative } from '../../../modules/kalvora-native';

/** The phone's mobile subscription. Countries have two letters, in either case. */
export interface Sim {
  /** Where the mobile network is: empty without one, undefined on iOS, which doesn't tell. */
  getCurrentCountry(): Promise<string | undefined>;
  getHomeCountry(): Promise<string | undefined>;
  /** On Android calls at once, for which the user must have granted CALL_PHONE; elsewhere the user confirms it. */
  makeDirectCall(number: string): Promise<void>;
}

export const sim: Sim = {
  getCurrentCountry: async () =>
    kalvoraNative ? ((await kalvoraNative.getNetworkCountry()) ?? '') : undefined,
  getHomeCountry: async () => (await getIsoCountryCodeAsync()) || undefined,
  makeDirectCall: async (number) =>
    kalvoraNative ? kalvoraNative.makeDirectCall(number) : void (await Linking.openURL(`tel:${number}`)),
};

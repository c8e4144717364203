import { EVENTS } from 'core-client';
import { AccountStore } from '../app/account/AccountStore';
import { AppViewSettingsStore } from '../app/account/AppViewSettingsStore';
import { outgoingWork } from '../app/connection/outgoingWork';
import { DatesStore } from '../app/dates/DatesStore';
import { AppStateService } from '../app/events/AppStateService';
import { EventBus } from '../app/events/eventBus';
import { LocationStore } from '../app/location/LocationStore';
import { getCoreClient } from '../app/session/coreClient';
import { LoginStatus } from '../app/session/LoginStatus';
import { SocialAccountsStore } from '../app/session/SocialAccountsStore';
import { CommonStore } from '../app/stores/CommonStore';
import { moveFromOlderStorage } from '../app/stores/moveFromOlderStorage';
import { PersistedStore } from '../app/stores/PersistedStore';
import { Store } from '../app/stores/Store';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { StorePart } from '../app/stores/StorePart';
import { closeDocuments, forgetFormerUser, restoreDocuments } from '../app/stores/savedDocuments';
import { CallsStore } from '../calls/CallsStore';
import { InviteStore } from '../directory/InviteStore';
import { CsgConversationsStore } from '../inbox/CsgConversationsStore';
import { LabelStore } from '../inbox/labels/LabelStore';
import { ConversationsStore } from '../messaging/ConversationsStore';
import { MessageInputDataStore } from '../messaging/drafts/MessageInputDataStore';
import { UnsentStore } from '../messaging/unsent/UnsentStore';
import { NotificationService } from '../notifications/NotificationService';
import { NotificationsStore } from '../notifications/NotificationsStore';
import { NotAuthorizedUserStore } from '../onboarding/NotAuthorizedUserStore';
import { ConversationPeopleStore } from '../people/ConversationPeopleStore';
import { ContactsStore } from '../people/contacts/ContactsStore';
import { CompaniesStore } from '../people/customers/CompaniesStore';
import { ParticipantsStore } from '../people/customers/ParticipantsStore';
import { CsgStore } from '../people/groups/CsgStore';
import { PeopleStore } from '../people/team/PeopleStore';
import { UserStore } from '../people/user/UserStore';
import { GlobalSearchStore } from '../search/GlobalSearchStore';
import { VirtualNumbersStore } from '../settings/telephony/VirtualNumbersStore';
import { VoiceAppsStore } from '../settings/telephony/VoiceAppsStore';
import { NavigationStore } from '../shell/navigation/NavigationStore';
import { registerRoutes } from '../shell/navigation/routeTable';
import { ImagesStore } from '../ui/avatars/ImagesStore';
import { routes } from './routes';

/**
 * Every store of the app. To add a store, add it here. A saved store's document has its name without "Store". Saved
 * stores are restored, recovered and initialised in this order.
 */
function createStores() {
  return {
    commonStore: new CommonStore(),
    notAuthorizedUserStore: new NotAuthorizedUserStore(),
    companiesStore: new CompaniesStore(),
    socialAccountsStore: new SocialAccountsStore(),
    inviteStore: new InviteStore(),
    labelStore: new LabelStore(),
    virtualNumbersStore: new VirtualNumbersStore(),
    voiceAppsStore: new VoiceAppsStore(),
    globalSearchStore: new GlobalSearchStore(),
    datesStore: new DatesStore(),

    // Before `userStore`: unsent messages have to be saved before the user's session ends.
    unsentStore: new UnsentStore(),
    userStore: new UserStore(),
    accountStore: new AccountStore(),
    notificationsStore: new NotificationsStore(),
    appViewSettingsStore: new AppViewSettingsStore(),
    conversationsStore: new ConversationsStore(),
    csgConversationsStore: new CsgConversationsStore(),
    conversationPeopleStore: new ConversationPeopleStore(),
    participantsStore: new ParticipantsStore(),
    peopleStore: new PeopleStore(),
    locationStore: new LocationStore(),
    messageInputDataStore: new MessageInputDataStore(),
    csgStore: new CsgStore(),
    contactsStore: new ContactsStore(),
    navigationStore: new NavigationStore(),
    callsStore: new CallsStore(),
    imagesStore: new ImagesStore(),
  };
}

export type StoreRegistry = ReturnType<typeof createStores>;

/** The user notices when the app doesn't react for longer. */
const LONG_TASK_MS = 100;

let starting: Promise<void> | undefined;

/** Creates and starts the stores. `commonStore.storesInitialized` tells when they are ready. */
export function startStores(): StoreRegistry {
  registerRoutes(routes);
  const stores = createStores();
  // Before the documents are restored, since restored models use the stores.
  StoreAwareModel.stores = stores;
  starting = start(stores);
  return stores;
}

/** Stops the stores, as the end of the app does. */
export async function stopStores(): Promise<void> {
  await starting;
  closeDocuments();
  outgoingWork.reset();
  StoreAwareModel.stores.datesStore.close();
  AppStateService.destroy();
  NotificationService.destroy();
  EventBus.clear();
}

async function start(stores: StoreRegistry): Promise<void> {
  const userStores = entriesOf(stores, Store);
  const parts = userStores.flatMap(([, store]) => entriesOf(store, StorePart));
  const persisted = entriesOf(stores, PersistedStore);

  await moveFromOlderStorage();
  const [{ Auth, Events }] = await Promise.all([
    // Its first call takes session tokens out of an earlier version's "user" document, before a store overwrites that.
    getCoreClient(),
    restoreDocuments(persisted.map(([name, store]) => [name.replace(/Store$/, ''), store])),
  ]);

  const forgetUser = () => {
    runOnEach([...parts, ...userStores], 'resetState');
    forgetFormerUser(stores.unsentStore);
  };
  Events.on(EVENTS.LOGOUT, forgetUser);

  const begin = performance.now();
  runOnEach(persisted, 'recoverState');
  if (stores.userStore.loginStatus !== LoginStatus.LOGGED_IN) {
    // The app may have ended during a sign-out, or the saved user is unreadable.
    forgetUser();
    Auth.logout().catch(() => {});
  }
  runOnEach(persisted, 'init');
  if (performance.now() - begin > LONG_TASK_MS) {
    // The first screen is drawn in a task of its own then, so that a large company's start doesn't block the phone twice
    // as long.
    await new Promise((resolve) => setTimeout(resolve));
  }
  stores.commonStore.storesInitialized = true;
}

/** The members of that kind, with their names. */
function entriesOf<Kind>(
  holder: object,
  kind: abstract new (...args: never[]) => Kind,
): [name: string, member: Kind][] {
  return Object.entries(holder).filter((entry): entry is [string, Kind] => entry[1] instanceof kind);
}

/** A store that fails must not affect the others, or the app's start. */
function runOnEach<Step extends string>(
  stores: readonly [name: string, store: Record<Step, () => void>][],
  step: Step,
): void {
  for (const [name, store] of stores) {
    try {
      store[step]();
    } catch (error) {
      console.error(`${step} of ${name} failed`, error);
    }
  }
}

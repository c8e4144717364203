/*
 * Defines what can be asked of the service over a link, once as types and once as a table that
 * exists at run time. The types start from the services that the app sees, leave out what the
 * library does itself, and add what only the library asks. From them come the names that
 * operations travel under, with matching arguments and answers, which `Line.request` uses to check
 * its callers. `remoteService` reads the table to create the functions, so an operation has to be
 * in both.
 */
import type { MediaOperations } from './calls/signals.ts';
import type {
  AccountService,
  AuthService,
  CallService,
  ChatClient,
  ContactService,
  ConversationsService,
  CsgChatClient,
  CsgService,
  EventsService,
  InviteService,
  LabelService,
  LanguageService,
  LocationService,
  OpenGraphService,
  SearchService,
  TokenSet,
  UserService,
  VirtualNumbersService,
  VoiceAppService,
} from './contract/index.ts';

/** Operations of the link itself, which the app never sees. */
interface SessionOperations {
  /** A refused refresh token fails with `SESSION_REFUSED`; any other failure leaves the session as it is. */
  refresh(refreshToken: string): Promise<TokenSet>;
}

/**
 * These join the app's chat operations under the same prefix, as `chat.open` and `chat.ping`.
 * `open` carries its access token as an argument, which is why the table lets anyone ask it, while
 * `ping` needs a session.
 */
interface ChatLinkOperations {
  /**
   * The first request on a chat link, which from then on belongs to that session and gets its events.
   * The access token is good for it until 60 s after its expiry.
   */
  open(link: { accessToken: string; noInitialPresence: boolean }): Promise<void>;
  /** Finds out whether the connection is still alive. */
  ping(): Promise<void>;
}

/** What the library answers itself. */
type LocalChatOperation =
  | 'CSG'
  | 'on'
  | 'generateMessageId'
  | 'resendMessage'
  | 'reloadMessagesToResend'
  | 'getPhoneNumberJid'
  | 'getJingle';

/** The services as they are asked over a link. Files and pictures go over HTTP instead (see files.ts). */
export interface RemoteServices {
  /**
   * Travels as `session.refresh`. The refresh token is an ordinary argument, so the request needs
   * no session of its own.
   */
  session: SessionOperations;
  /**
   * `manualRefreshToken` and `getParticipantAvatarUrl` are made in the client. `verifySSO` is
   * declared anew with the link token alone, because the client itself evaluates whether the user
   * may be replaced. Whatever is left out here must be added where the `Auth` object is put
   * together, or that object no longer fits `AuthService`.
   */
  Auth: Omit<AuthService, 'manualRefreshToken' | 'getParticipantAvatarUrl' | 'verifySSO'> & {
    verifySSO(linkToken: string): ReturnType<AuthService['verifySSO']>;
  };
  /**
   * `setAvatar` posts a form over HTTP. `getAvatarUrl` only composes an address and returns it at
   * once, which a remote function could not do, since it returns a promise.
   */
  User: Omit<UserService, 'setAvatar' | 'getAvatarUrl'>;
  Account: AccountService;
  Conversations: Omit<ConversationsService, 'uploadFile'>;
  Call: CallService;
  /**
   * Complete, although the client asks two of these operations in a way of its own: their names
   * and arguments are the same.
   */
  Csg: CsgService;
  LabelService: LabelService;
  SearchService: SearchService;
  InviteService: InviteService;
  LocationService: LocationService;
  VirtualNumbers: VirtualNumbersService;
  VoiceApp: VoiceAppService;
  EventsService: EventsService;
  ContactService: ContactService;
  OpenGraph: OpenGraphService;
  Language: LanguageService;
  /**
   * Removes what the library answers itself and adds the operations of the link. A new method of
   * `ChatClient` counts as remote unless it is also named in `LocalChatOperation`.
   */
  chat: Omit<ChatClient, LocalChatOperation> & ChatLinkOperations;
  /**
   * A service of its own, because some names occur in both: `chat.getMessages` and
   * `chatCSG.getMessages` are different operations.
   */
  chatCSG: CsgChatClient;
  /** Asked on the chat link, which gets the calls' signals. */
  media: MediaOperations;
}

/**
 * Also covers `session`, `chat`, `chatCSG` and `media`, which are not services of `CoreClient`
 * under these names.
 */
export type ServiceName = keyof RemoteServices;

/**
 * A union with one triple for each operation, such as `['Auth', 'login', <its function type>]`.
 * The inner mapped type builds the triples of one service, and indexing it with its own keys turns
 * it into a union; the outer one does the same across the services. The triple keeps a service
 * together with its own operations. Two separate unions of names would also allow pairs that do
 * not exist, such as `Auth.hold`.
 */
type ServiceAndOperation = {
  [Service in ServiceName]: {
    /**
     * `& string` drops number and symbol keys, which have no place in a name made of text.
     */
    [Operation in keyof RemoteServices[Service] & string]: [
      Service,
      Operation,
      RemoteServices[Service][Operation],
    ];
  }[keyof RemoteServices[Service] & string];
}[ServiceName];

/** All operations by the name they travel under, such as `Auth.login` or `chatCSG.getMessages`. */
export type Operations = {
  /**
   * The `as` clause turns each triple into one property: the first two parts form the key, the
   * third is the value. A method added to a service interface thus appears here by itself, and the
   * compiler then demands its entry in the table below.
   */
  [Entry in ServiceAndOperation as `${Entry[0]}.${Entry[1]}`]: Entry[2];
};

/**
 * The compiler checks names written out in the code. `remoteService` puts its names together at
 * run time and casts them, so there the table's keys must be right.
 */
export type OperationName = keyof Operations;
/**
 * A tuple in the order of the method's parameters. `session.refresh` takes `[refreshToken]`, and
 * an operation without parameters takes `[]`.
 */
export type Arguments<Name extends OperationName> = Parameters<Operations[Name]>;
/**
 * `Awaited` removes the promise, so the answer to `session.refresh` is a `TokenSet`, which
 * `request` wraps in a promise again.
 */
export type Answer<Name extends OperationName> = Awaited<ReturnType<Operations[Name]>>;

/** "anyone" needs no session, and none is sent along. */
export type Asker = 'anyone' | 'session';

/** Every operation there is, and who may ask for it. */
export const operations: {
  /**
   * Types are gone at run time, so this table is the list that `remoteService` goes through:
   * `VirtualNumbers` has one key and gets one function, which asks
   * `VirtualNumbers.getVirtualNumbers`. The `Record` requires an entry for each operation of each
   * service, and the compiler rejects a missing or misspelt one. It cannot tell whether "anyone"
   * or "session" is the right value, so that choice needs care with each new entry.
   */
  readonly [Service in ServiceName]: Readonly<Record<keyof RemoteServices[Service], Asker>>;
} = {
  session: { refresh: 'anyone' },
  Auth: {
    login: 'anyone',
    socialLogin: 'anyone',
    logout: 'session',
    createRegularSignup: 'anyone',
    requestSmsAuth: 'anyone',
    verifySignup: 'anyone',
    createSocialSignup: 'anyone',
    appleSocialSignup: 'anyone',
    appleSocialSignupWeb: 'anyone',
    getPasswordResetOptions: 'anyone',
    sendResetPasswordLinkViaEmail: 'anyone',
    sendResetPasswordLinkViaMobile: 'anyone',
    verifyMobilePasswordReset: 'anyone',
    resetPassword: 'anyone',
    verifyMobileNumber: 'session',
    verifySmsAuth: 'session',
    getSocialConnections: 'session',
    connectSocialAccount: 'session',
    disconnectSocialAccount: 'session',
    getLinkedInUserProfile: 'anyone',
    createSSO: 'session',
    verifySSO: 'anyone',
    verifyOpenSSO: 'anyone',
  },
  User: {
    getUserData: 'session',
    updateUserData: 'session',
    updateUserPhone: 'session',
    deleteAvatar: 'session',
    getUserNotificationSettings: 'session',
    setUserNotificationSettings: 'session',
    getUserCallSettingsData: 'session',
    setUserCallSettingsData: 'session',
    isKalvoraUser: 'anyone',
    getUserTeam: 'session',
    getLimitedConversationPeople: 'session',
    findUser: 'session',
  },
  Account: { getCompanyProfile: 'session', saveCompanyProfile: 'session', getAppViewSettings: 'session' },
  Conversations: {
    getFile: 'session',
    getMessageTranslation: 'session',
    getNotificationSettings: 'session',
    getNotificationsSettings: 'session',
    getSubTopicsNotificationsSettings: 'session',
    setNotificationSettings: 'session',
    getConversationSegments: 'session',
    getCreateConversationSearchResults: 'session',
  },
  Call: {
    getCallsList: 'session',
    hold: 'session',
    resume: 'session',
    disconnect: 'session',
    transfer: 'session',
    redirect: 'session',
    manageRecordTheCall: 'session',
    startGroupCall: 'session',
    getGroupCallInfo: 'session',
    getGroupCallJoinInstructions: 'session',
    muteGroupCallParticipant: 'session',
    unmuteGroupCallParticipant: 'session',
    makeCallBackCall: 'session',
    makeCallThruCall: 'session',
    getCallThruAccessNumbers: 'session',
    prices: 'session',
    getCallFile: 'session',
    getFeedbackQuestions: 'session',
    addFeedback: 'session',
  },
  Csg: {
    getTeamCsgs: 'session',
    getParticipantDetails: 'session',
    getParticipantDetailsByJid: 'session',
    saveParticipantDetails: 'session',
    getParticipantCompany: 'session',
    getParticipantCompanies: 'session',
    saveParticipantCompany: 'session',
    deleteParticipantCompany: 'session',
  },
  LabelService: {
    getLabelTypes: 'session',
    getLabelTypeById: 'session',
    createLabelType: 'session',
    updateLabelType: 'session',
    deleteLabelType: 'session',
    setLabelTypeProperty: 'session',
    createLabel: 'session',
    getLabelById: 'session',
    deleteLabel: 'session',
    getLabelsByLabelTypeId: 'session',
  },
  SearchService: {
    generalEntitySearch: 'session',
    generalConversationSearch: 'session',
    getSearchHistory: 'session',
    setRecentSearchEntry: 'session',
  },
  InviteService: {
    sendInvite: 'session',
    cancelInvite: 'session',
    resendInvite: 'session',
    sendConversationInvite: 'session',
    getConversationInviteInfo: 'anyone',
    joinToConversationFromInviteLink: 'session',
    referFriends: 'session',
    getReferralUrl: 'session',
  },
  LocationService: {
    getCountries: 'anyone',
    getLanguages: 'anyone',
    getTimezones: 'anyone',
    getUserLocation: 'anyone',
    getPhoneNumbersLocation: 'anyone',
  },
  VirtualNumbers: { getVirtualNumbers: 'session' },
  VoiceApp: { getVoiceApps: 'session', getUserGreetingVoicemail: 'session' },
  EventsService: {
    postNavigationEvent: 'anyone',
    postIngestionEvent: 'anyone',
    getParticipantEvents: 'session',
  },
  ContactService: {
    synchronizeContactsBatch: 'session',
    resumeSynchronization: 'session',
    getSynchronizedContacts: 'session',
    searchContacts: 'session',
  },
  OpenGraph: { getOGData: 'session' },
  Language: { getSupportedTranslationLanguages: 'session' },
  chat: {
    open: 'anyone',
    ping: 'session',
    sendMessage: 'session',
    sendSMSMessage: 'session',
    setComposing: 'session',
    setInactive: 'session',
    confirmMessageDisplayed: 'session',
    markMessageAsRead: 'session',
    setFileMetadata: 'session',
    getMergeViews: 'session',
    getConversations: 'session',
    getConversationById: 'session',
    getRoomInfo: 'session',
    getMessages: 'session',
    getMergedMessages: 'session',
    getMessageByArchiveId: 'session',
    createRoom: 'session',
    createThread: 'session',
    changeOccupants: 'session',
    changeRoomName: 'session',
    closeConversation: 'session',
    closeMergeView: 'session',
    reopenMergeView: 'session',
    addLabelToConversation: 'session',
    removeLabelFromConversation: 'session',
    addLabelToMessage: 'session',
    removeLabelFromMessage: 'session',
    getConversationsWithLabels: 'session',
    getMessagesByLabelIds: 'session',
    sendPresence: 'session',
    sendPresenceStatus: 'session',
    getTeamPresence: 'session',
    enablePushNotifications: 'session',
    disablePushNotifications: 'session',
    getRecentCalls: 'session',
  },
  chatCSG: {
    conversationsInTeam: 'session',
    conversationsInMyInbox: 'session',
    conversationsByParticipant: 'session',
    getConversation: 'session',
    getMessages: 'session',
    getCsgMessageByArchiveId: 'session',
    assignConversation: 'session',
    suggestConversation: 'session',
    closeConversation: 'session',
    takeOverConversation: 'session',
    pinConversation: 'session',
    unpinConversation: 'session',
    createInternalNote: 'session',
    getSuggestedAnswers: 'session',
    createFeedbackForSuggestedAnswer: 'session',
    setGlobalPresence: 'session',
    getGlobalPresence: 'session',
    addLabelToConversation: 'session',
    removeLabelFromConversation: 'session',
    addLabelToMessage: 'session',
    removeLabelFromMessage: 'session',
  },
  media: {
    call: 'session',
    answer: 'session',
    restore: 'session',
    takeUp: 'session',
    send: 'session',
    end: 'session',
  },
};

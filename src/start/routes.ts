import type { UncheckedRoute } from '../shell/navigation/Route';
import { MAIN_BAR_SCREEN_INDEX } from '../shell/navigation/routeNames';

/** Every screen of the app, keyed by its route's name. */
export const routes = {
  Initial: {
    header: 'none',
    part: 'other',
    signedOut: 'firstStep',
    isBottom: true,
    screen: () =>
      (require('../onboarding/welcome/InitialScreen') as typeof import('../onboarding/welcome/InitialScreen'))
        .InitialScreen,
  },
  SSO: {
    header: 'spacer',
    part: 'signIn',
    signedOut: 'laterStep',
    isBottom: true,
    screen: () =>
      (
        require('../onboarding/singleSignOn/SingleSignOnScreen') as typeof import('../onboarding/singleSignOn/SingleSignOnScreen')
      ).SingleSignOnScreen,
  },
  Awaiter: {
    header: 'spacer',
    part: 'other',
    isBottom: true,
    needs: ['conversationRedirectData'],
    screen: () =>
      (require('../shell/links/AwaiterScreen') as typeof import('../shell/links/AwaiterScreen'))
        .AwaiterScreen,
  },
  ConversationInvitation: {
    header: 'spacer',
    part: 'other',
    signedOut: 'firstStep',
    screen: () =>
      (
        require('../onboarding/invitation/ConversationInvitationScreen') as typeof import('../onboarding/invitation/ConversationInvitationScreen')
      ).ConversationInvitationScreen,
  },
  Login: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'firstStep',
    screen: () =>
      (require('../onboarding/login/LoginScreen') as typeof import('../onboarding/login/LoginScreen'))
        .LoginScreen,
  },
  ResetPasswordEnterEmail: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'firstStep',
    screen: () =>
      (
        require('../onboarding/passwordRecovery/EnterEmailScreen') as typeof import('../onboarding/passwordRecovery/EnterEmailScreen')
      ).EnterEmailScreen,
  },
  ResetPasswordMethodSelection: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'laterStep',
    screen: () =>
      (
        require('../onboarding/passwordRecovery/MethodSelectionScreen') as typeof import('../onboarding/passwordRecovery/MethodSelectionScreen')
      ).MethodSelectionScreen,
  },
  ResetPasswordEnterPIN: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'laterStep',
    screen: () =>
      (
        require('../onboarding/pin/PinVerificationScreen') as typeof import('../onboarding/pin/PinVerificationScreen')
      ).PinVerificationScreen,
  },
  ResetPasswordEmailSent: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'laterStep',
    isBottom: true,
    screen: () =>
      (
        require('../onboarding/passwordRecovery/EmailSentScreen') as typeof import('../onboarding/passwordRecovery/EmailSentScreen')
      ).EmailSentScreen,
  },
  ResetPasswordChooseNew: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'laterStep',
    screen: () =>
      (
        require('../onboarding/passwordRecovery/ChooseNewPasswordScreen') as typeof import('../onboarding/passwordRecovery/ChooseNewPasswordScreen')
      ).ChooseNewPasswordScreen,
  },
  Signup: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'firstStep',
    screen: () =>
      (require('../onboarding/signUp/SignupScreen') as typeof import('../onboarding/signUp/SignupScreen'))
        .SignupScreen,
  },
  SignupPhoneNumber: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'laterStep',
    screen: () =>
      (
        require('../onboarding/signUp/PhoneNumberScreen') as typeof import('../onboarding/signUp/PhoneNumberScreen')
      ).PhoneNumberScreen,
  },
  SignupCountryList: {
    header: 'openHeaderStyle',
    part: 'signIn',
    signedOut: 'laterStep',
    screen: () =>
      (
        require('../onboarding/signUp/CountryListScreen') as typeof import('../onboarding/signUp/CountryListScreen')
      ).CountryListScreen,
  },
  SignupEnterPIN: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'laterStep',
    screen: () =>
      (
        require('../onboarding/pin/PinVerificationScreen') as typeof import('../onboarding/pin/PinVerificationScreen')
      ).PinVerificationScreen,
  },
  SignupEnterCompany: {
    header: 'invisible',
    part: 'signIn',
    isForm: true,
    isBottom: true,
    screen: () =>
      (
        require('../onboarding/signUp/CompanyNameScreen') as typeof import('../onboarding/signUp/CompanyNameScreen')
      ).CompanyNameScreen,
  },
  SignupEnterEmail: {
    header: 'invisible',
    part: 'signIn',
    signedOut: 'laterStep',
    isBottom: true,
    screen: () =>
      (
        require('../onboarding/signUp/EnterEmailScreen') as typeof import('../onboarding/signUp/EnterEmailScreen')
      ).EnterEmailScreen,
  },
  Conversations: {
    header: 'openHeaderStyle',
    part: 'other',
    tab: MAIN_BAR_SCREEN_INDEX.CONVERSATIONS,
    isBottom: true,
    screen: () =>
      (
        require('../conversations/list/ConversationsScreen') as typeof import('../conversations/list/ConversationsScreen')
      ).ConversationsScreen,
  },
  People: {
    header: 'openHeaderStyle',
    part: 'other',
    tab: MAIN_BAR_SCREEN_INDEX.PEOPLE,
    isBottom: true,
    screen: () =>
      (require('../directory/people/PeopleScreen') as typeof import('../directory/people/PeopleScreen'))
        .PeopleScreen,
  },
  InvitePeople: {
    header: 'invisible',
    part: 'other',
    isForm: true,
    asksOnLeaving: true,
    screen: () =>
      (
        require('../directory/invitations/InvitePeopleScreen') as typeof import('../directory/invitations/InvitePeopleScreen')
      ).InvitePeopleScreen,
  },
  InviteContacts: {
    header: 'openHeaderStyle',
    part: 'other',
    screen: () =>
      (
        require('../directory/invitations/InviteContactsScreen') as typeof import('../directory/invitations/InviteContactsScreen')
      ).InviteContactsScreen,
  },
  Settings: {
    header: 'invisible',
    part: 'other',
    tab: MAIN_BAR_SCREEN_INDEX.SETTINGS,
    isBottom: true,
    screen: () =>
      (require('../settings/menu/SettingsScreen') as typeof import('../settings/menu/SettingsScreen'))
        .SettingsScreen,
  },
  PersonalSettings: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/menu/PersonalSettingsScreen') as typeof import('../settings/menu/PersonalSettingsScreen')
      ).PersonalSettingsScreen,
  },
  SettingsConnectedAccounts: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/accounts/ConnectedAccountsScreen') as typeof import('../settings/accounts/ConnectedAccountsScreen')
      ).ConnectedAccountsScreen,
  },
  SettingsLocationAndLanguage: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/location/LocationAndLanguageScreen') as typeof import('../settings/location/LocationAndLanguageScreen')
      ).LocationAndLanguageScreen,
  },
  SettingsCustomerService: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/customerService/CustomerServiceScreen') as typeof import('../settings/customerService/CustomerServiceScreen')
      ).CustomerServiceScreen,
  },
  CsgAvailability: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../inbox/availability/CsgAvailabilityScreen') as typeof import('../inbox/availability/CsgAvailabilityScreen')
      ).CsgAvailabilityScreen,
  },
  CsgOptions: {
    header: 'invisible',
    part: 'other',
    needs: ['csg'],
    screen: () =>
      (
        require('../inbox/availability/CsgOptionsScreen') as typeof import('../inbox/availability/CsgOptionsScreen')
      ).CsgOptionsScreen,
  },
  SettingsNotifications: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/notifications/NotificationsSettingsScreen') as typeof import('../settings/notifications/NotificationsSettingsScreen')
      ).NotificationsSettingsScreen,
  },
  SettingsInAppNotifications: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/notifications/InAppNotificationsScreen') as typeof import('../settings/notifications/InAppNotificationsScreen')
      ).InAppNotificationsScreen,
  },
  SettingsChangePassword: {
    header: 'invisible',
    part: 'other',
    isForm: true,
    screen: () =>
      (
        require('../settings/password/ChangePasswordScreen') as typeof import('../settings/password/ChangePasswordScreen')
      ).ChangePasswordScreen,
  },
  SettingsCalls: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/telephony/CallsSettingsScreen') as typeof import('../settings/telephony/CallsSettingsScreen')
      ).CallsSettingsScreen,
  },
  IncomingCallsSettings: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/telephony/incoming/IncomingCallsScreen') as typeof import('../settings/telephony/incoming/IncomingCallsScreen')
      ).IncomingCallsScreen,
  },
  AdvancedCallsSettings: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/telephony/advanced/AdvancedCallsScreen') as typeof import('../settings/telephony/advanced/AdvancedCallsScreen')
      ).AdvancedCallsScreen,
  },
  VoicemailSettings: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/telephony/voicemail/VoicemailScreen') as typeof import('../settings/telephony/voicemail/VoicemailScreen')
      ).VoicemailScreen,
  },
  CallMethod: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/telephony/CallMethodScreen') as typeof import('../settings/telephony/CallMethodScreen')
      ).CallMethodScreen,
  },
  CallerId: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/telephony/callerId/CallerIdScreen') as typeof import('../settings/telephony/callerId/CallerIdScreen')
      ).CallerIdScreen,
  },
  CallerIdOutgoing: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/telephony/callerId/CallerIdOutgoingScreen') as typeof import('../settings/telephony/callerId/CallerIdOutgoingScreen')
      ).CallerIdOutgoingScreen,
  },
  Timeline: {
    header: 'none',
    part: 'other',
    screen: () =>
      (require('../timeline/TimelineScreen') as typeof import('../timeline/TimelineScreen')).TimelineScreen,
  },
  TimelineConversationSegmentInfoBox: {
    header: 'invisible',
    part: 'other',
    needs: ['segment'],
    screen: () =>
      (require('../timeline/SegmentInfoScreen') as typeof import('../timeline/SegmentInfoScreen'))
        .SegmentInfoScreen,
  },
  CallerIdIncoming: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../settings/telephony/callerId/CallerIdIncomingScreen') as typeof import('../settings/telephony/callerId/CallerIdIncomingScreen')
      ).CallerIdIncomingScreen,
  },
  IpPhoneDetails: {
    header: 'defaultHeaderStyle',
    part: 'other',
    needs: ['phone'],
    screen: () =>
      (
        require('../settings/telephony/advanced/IpPhoneDetailsScreen') as typeof import('../settings/telephony/advanced/IpPhoneDetailsScreen')
      ).IpPhoneDetailsScreen,
  },
  Conversation: {
    header: 'defaultHeaderStyle',
    part: 'other',
    needs: ['conversation'],
    screen: () =>
      (
        require('../conversations/conversation/ConversationScreen') as typeof import('../conversations/conversation/ConversationScreen')
      ).ConversationScreen,
  },
  CreateCall: {
    header: 'openHeaderStyle',
    part: 'other',
    screen: () =>
      (require('../calls/create/CreateCallScreen') as typeof import('../calls/create/CreateCallScreen'))
        .CreateCallScreen,
  },
  CreateConversation: {
    header: 'defaultHeaderStyle',
    part: 'other',
    isForm: true,
    isPassedBy: true,
    screen: () =>
      (
        require('../conversations/create/CreateConversationScreen') as typeof import('../conversations/create/CreateConversationScreen')
      ).CreateConversationScreen,
  },
  PersonDetails: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../directory/person/PersonDetailsScreen') as typeof import('../directory/person/PersonDetailsScreen')
      ).PersonDetailsScreen,
  },
  EditPersonDetails: {
    header: 'invisible',
    part: 'other',
    isForm: true,
    screen: () =>
      (
        require('../directory/profile/EditPersonDetailsScreen') as typeof import('../directory/profile/EditPersonDetailsScreen')
      ).EditPersonDetailsScreen,
  },
  ChoosePhoneLabel: {
    header: 'invisible',
    part: 'other',
    needs: ['editedPhone'],
    screen: () =>
      (
        require('../directory/profile/ChoosePhoneLabelScreen') as typeof import('../directory/profile/ChoosePhoneLabelScreen')
      ).ChoosePhoneLabelScreen,
  },
  VerifyPhoneNumber: {
    header: 'invisible',
    part: 'other',
    isForm: true,
    screen: () =>
      (
        require('../onboarding/pin/PinVerificationScreen') as typeof import('../onboarding/pin/PinVerificationScreen')
      ).PinVerificationScreen,
  },
  VerifyPhoneNumberResult: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../directory/profile/VerifyPhoneNumberResultScreen') as typeof import('../directory/profile/VerifyPhoneNumberResultScreen')
      ).VerifyPhoneNumberResultScreen,
  },
  GroupDetails: {
    header: 'invisible',
    part: 'other',
    isForm: true,
    needs: ['conversation'],
    screen: () =>
      (
        require('../directory/groups/GroupDetailsScreen') as typeof import('../directory/groups/GroupDetailsScreen')
      ).GroupDetailsScreen,
  },
  GroupMembers: {
    header: 'invisible',
    part: 'other',
    needs: ['conversation'],
    screen: () =>
      (
        require('../directory/groups/GroupMembersScreen') as typeof import('../directory/groups/GroupMembersScreen')
      ).GroupMembersScreen,
  },
  TimelineWrapper: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (require('../timeline/TimelineScreen') as typeof import('../timeline/TimelineScreen')).TimelineScreen,
  },
  AddPeople: {
    header: 'defaultHeaderStyle',
    part: 'other',
    isForm: true,
    needs: ['conversation'],
    screen: () =>
      (require('../directory/groups/AddPeopleScreen') as typeof import('../directory/groups/AddPeopleScreen'))
        .AddPeopleScreen,
  },
  Call: {
    header: 'spacer',
    part: 'calls',
    isInterruption: true,
    asksOnLeaving: true,
    needs: ['callId'],
    screen: () =>
      (require('../calls/screen/CallScreen') as typeof import('../calls/screen/CallScreen')).CallScreen,
  },
  DialPad: {
    header: 'openHeaderStyle',
    part: 'other',
    isForm: true,
    screen: () =>
      (require('../calls/dialPad/DialPadScreen') as typeof import('../calls/dialPad/DialPadScreen'))
        .DialPadScreen,
  },
  CSG: {
    header: 'invisible',
    part: 'customers',
    tab: MAIN_BAR_SCREEN_INDEX.CSG,
    isBottom: true,
    screen: () =>
      (require('../inbox/inboxes/InboxesScreen') as typeof import('../inbox/inboxes/InboxesScreen'))
        .InboxesScreen,
  },
  CSGConversations: {
    header: 'invisible',
    part: 'customers',
    tab: MAIN_BAR_SCREEN_INDEX.CSG,
    screen: () =>
      (require('../inbox/inboxes/InboxScreen') as typeof import('../inbox/inboxes/InboxScreen')).InboxScreen,
  },
  CSGConversationsFilters: {
    header: 'openHeaderStyle',
    part: 'customers',
    isForm: true,
    screen: () =>
      (require('../inbox/filters/FiltersScreen') as typeof import('../inbox/filters/FiltersScreen'))
        .FiltersScreen,
  },
  CSGAssignTo: {
    header: 'openHeaderStyle',
    part: 'customers',
    needs: ['csgConversation'],
    screen: () =>
      (require('../inbox/assign/AssignToScreen') as typeof import('../inbox/assign/AssignToScreen'))
        .AssignToScreen,
  },
  CSGConversation: {
    header: 'defaultHeaderStyle',
    part: 'customers',
    needs: ['csgConversation'],
    screen: () =>
      (
        require('../inbox/conversation/CsgConversationScreen') as typeof import('../inbox/conversation/CsgConversationScreen')
      ).CsgConversationScreen,
  },
  Labels: {
    header: 'openHeaderStyle',
    part: 'other',
    screen: () =>
      (require('../inbox/labels/LabelsScreen') as typeof import('../inbox/labels/LabelsScreen')).LabelsScreen,
  },
  LabelEdit: {
    header: 'openHeaderStyle',
    part: 'other',
    isForm: true,
    screen: () =>
      (require('../inbox/labels/LabelEditScreen') as typeof import('../inbox/labels/LabelEditScreen'))
        .LabelEditScreen,
  },
  SubConversations: {
    header: 'invisible',
    part: 'other',
    screen: () =>
      (
        require('../conversations/threads/SubConversationsScreen') as typeof import('../conversations/threads/SubConversationsScreen')
      ).SubConversationsScreen,
  },
  SubConversation: {
    header: 'invisible',
    part: 'other',
    needs: ['subConversation'],
    screen: () =>
      (
        require('../conversations/threads/SubConversationScreen') as typeof import('../conversations/threads/SubConversationScreen')
      ).SubConversationScreen,
  },
  ParticipantInfo: {
    header: 'invisible',
    part: 'customers',
    needs: ['csgConversation'],
    screen: () =>
      (
        require('../customers/information/ParticipantInfoScreen') as typeof import('../customers/information/ParticipantInfoScreen')
      ).ParticipantInfoScreen,
  },
  ParticipantDetails: {
    header: 'invisible',
    part: 'customers',
    needs: ['participant'],
    screen: () =>
      (
        require('../customers/details/ParticipantDetailsScreen') as typeof import('../customers/details/ParticipantDetailsScreen')
      ).ParticipantDetailsScreen,
  },
  ParticipantDetailsEdit: {
    header: 'invisible',
    part: 'customers',
    isForm: true,
    needs: ['participant'],
    screen: () =>
      (
        require('../customers/details/ParticipantDetailsEditScreen') as typeof import('../customers/details/ParticipantDetailsEditScreen')
      ).ParticipantDetailsEditScreen,
  },
  ParticipantEvents: {
    header: 'invisible',
    part: 'customers',
    needs: ['participant'],
    screen: () =>
      (
        require('../customers/events/ParticipantEventsScreen') as typeof import('../customers/events/ParticipantEventsScreen')
      ).ParticipantEventsScreen,
  },
  ParticipantEventDetails: {
    header: 'invisible',
    part: 'customers',
    needs: ['event'],
    screen: () =>
      (
        require('../customers/events/ParticipantEventDetailsScreen') as typeof import('../customers/events/ParticipantEventDetailsScreen')
      ).ParticipantEventDetailsScreen,
  },
  ParticipantConversations: {
    header: 'invisible',
    part: 'customers',
    needs: ['participant'],
    screen: () =>
      (
        require('../customers/conversations/ParticipantConversationsScreen') as typeof import('../customers/conversations/ParticipantConversationsScreen')
      ).ParticipantConversationsScreen,
  },
  ParticipantMergedConversations: {
    header: 'defaultHeaderStyle',
    part: 'customers',
    needs: ['participant'],
    screen: () =>
      (
        require('../customers/conversations/MergedConversationsScreen') as typeof import('../customers/conversations/MergedConversationsScreen')
      ).MergedConversationsScreen,
  },
  ParticipantCompanyEdit: {
    header: 'openHeaderStyle',
    part: 'customers',
    isForm: true,
    screen: () =>
      (
        require('../customers/companies/CompanyEditScreen') as typeof import('../customers/companies/CompanyEditScreen')
      ).CompanyEditScreen,
  },
  ParticipantCompanies: {
    header: 'openHeaderStyle',
    part: 'customers',
    needs: ['participant'],
    screen: () =>
      (
        require('../customers/companies/CompaniesScreen') as typeof import('../customers/companies/CompaniesScreen')
      ).CompaniesScreen,
  },
  Notifications: {
    header: 'spacer',
    part: 'other',
    tab: MAIN_BAR_SCREEN_INDEX.NOTIFICATIONS,
    isBottom: true,
    screen: () =>
      (
        require('../notifications/list/NotificationsScreen') as typeof import('../notifications/list/NotificationsScreen')
      ).NotificationsScreen,
  },
  NotificationCustomDetails: {
    header: 'invisible',
    part: 'other',
    needs: ['notification'],
    screen: () =>
      (require('../notifications/TellFriendScreen') as typeof import('../notifications/TellFriendScreen'))
        .TellFriendScreen,
  },
  SelectSimpleOption: {
    header: 'openHeaderStyle',
    part: 'other',
    needs: ['selectSimpleOptions'],
    screen: () =>
      (
        require('../settings/pickers/SelectSimpleOptionScreen') as typeof import('../settings/pickers/SelectSimpleOptionScreen')
      ).SelectSimpleOptionScreen,
  },
  SelectDefaultMobileNumber: {
    header: 'openHeaderStyle',
    part: 'other',
    screen: () =>
      (
        require('../settings/telephony/advanced/SelectDefaultMobileNumberScreen') as typeof import('../settings/telephony/advanced/SelectDefaultMobileNumberScreen')
      ).SelectDefaultMobileNumberScreen,
  },
  SelectCountry: {
    header: 'openHeaderStyle',
    part: 'other',
    needs: ['country'],
    screen: () =>
      (
        require('../settings/pickers/SelectCountryScreen') as typeof import('../settings/pickers/SelectCountryScreen')
      ).SelectCountryScreen,
  },
  SelectLanguage: {
    header: 'openHeaderStyle',
    part: 'other',
    needs: ['language'],
    screen: () =>
      (
        require('../settings/pickers/SelectLanguageScreen') as typeof import('../settings/pickers/SelectLanguageScreen')
      ).SelectLanguageScreen,
  },
  SelectTimezone: {
    header: 'openHeaderStyle',
    part: 'other',
    needs: ['timezone'],
    screen: () =>
      (
        require('../settings/pickers/SelectTimezoneScreen') as typeof import('../settings/pickers/SelectTimezoneScreen')
      ).SelectTimezoneScreen,
  },
  SelectMaxConversations: {
    header: 'defaultHeaderStyle',
    part: 'other',
    screen: () =>
      (
        require('../settings/customerService/SelectMaxConversationsScreen') as typeof import('../settings/customerService/SelectMaxConversationsScreen')
      ).SelectMaxConversationsScreen,
  },
  SMSSettings: {
    header: 'defaultHeaderStyle',
    part: 'other',
    isForm: true,
    needs: ['smsSettings'],
    screen: () =>
      (require('../settings/sms/SmsSettingsScreen') as typeof import('../settings/sms/SmsSettingsScreen'))
        .SmsSettingsScreen,
  },
  ActiveCalls: {
    header: 'invisible',
    part: 'other',
    isInterruption: true,
    screen: () =>
      (
        require('../calls/activeCalls/ActiveCallsScreen') as typeof import('../calls/activeCalls/ActiveCallsScreen')
      ).ActiveCallsScreen,
  },
  CallTransfer: {
    header: 'openHeaderStyle',
    part: 'calls',
    needs: ['callId'],
    screen: () =>
      (
        require('../calls/transfer/CallTransferScreen') as typeof import('../calls/transfer/CallTransferScreen')
      ).CallTransferScreen,
  },
  GlobalSearch: {
    header: 'openHeaderStyle',
    part: 'other',
    screen: () =>
      (require('../search/GlobalSearchScreen') as typeof import('../search/GlobalSearchScreen'))
        .GlobalSearchScreen,
  },
  SearchFileFilters: {
    header: 'openHeaderStyle',
    part: 'other',
    screen: () =>
      (require('../search/SearchFileFiltersScreen') as typeof import('../search/SearchFileFiltersScreen'))
        .SearchFileFiltersScreen,
  },
  LabelAssociatedWithConversations: {
    header: 'openHeaderStyle',
    part: 'other',
    needs: ['labelType'],
    screen: () =>
      (require('../search/labels/LabelResultsScreen') as typeof import('../search/labels/LabelResultsScreen'))
        .LabelResultsScreen,
  },
  SearchResultItemTypeLabelView: {
    header: 'openHeaderStyle',
    part: 'other',
    screen: () =>
      (require('../search/labels/LabelListScreen') as typeof import('../search/labels/LabelListScreen'))
        .LabelListScreen,
  },
  AddToCall: {
    header: 'openHeaderStyle',
    part: 'other',
    screen: () =>
      (require('../calls/addToCall/AddToCallScreen') as typeof import('../calls/addToCall/AddToCallScreen'))
        .AddToCallScreen,
  },
  InAppWebPage: {
    header: 'nativeHeaderStyle',
    part: 'other',
    screen: () =>
      (require('../shell/links/InAppWebPage') as typeof import('../shell/links/InAppWebPage')).InAppWebPage,
  },
  AddFreeCredit: {
    header: 'openHeaderStyle',
    part: 'other',
    screen: () =>
      (
        require('../directory/credit/AddFreeCreditScreen') as typeof import('../directory/credit/AddFreeCreditScreen')
      ).AddFreeCreditScreen,
  },
} satisfies Record<string, UncheckedRoute>;

export type RouteName = keyof typeof routes;

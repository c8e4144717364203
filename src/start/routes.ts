import type { Route } from '../shell/navigation/Route';

/** Every screen of the app, under the name by which it is opened. */
export const routes = {
  Initial: { header: 'none', screen: () => require('../onboarding/welcome/InitialScreen').InitialScreen },
  SSO: {
    header: 'spacer',
    screen: () => require('../onboarding/singleSignOn/SingleSignOnScreen').SingleSignOnScreen,
  },
  Awaiter: { header: 'spacer', screen: () => require('../shell/links/AwaiterScreen').AwaiterScreen },
  ConversationInvitation: {
    header: 'spacer',
    screen: () =>
      require('../onboarding/invitation/ConversationInvitationScreen').ConversationInvitationScreen,
  },
  Login: { header: 'invisible', screen: () => require('../onboarding/login/LoginScreen').LoginScreen },
  ResetPasswordEnterEmail: {
    header: 'invisible',
    screen: () => require('../onboarding/passwordRecovery/EnterEmailScreen').EnterEmailScreen,
  },
  ResetPasswordMethodSelection: {
    header: 'invisible',
    screen: () => require('../onboarding/passwordRecovery/MethodSelectionScreen').MethodSelectionScreen,
  },
  ResetPasswordEnterPIN: {
    header: 'invisible',
    screen: () => require('../onboarding/pin/PinVerificationScreen').PinVerificationScreen,
  },
  ResetPasswordEmailSent: {
    header: 'invisible',
    screen: () => require('../onboarding/passwordRecovery/EmailSentScreen').EmailSentScreen,
  },
  ResetPasswordChooseNew: {
    header: 'invisible',
    screen: () => require('../onboarding/passwordRecovery/ChooseNewPasswordScreen').ChooseNewPasswordScreen,
  },
  Signup: { header: 'invisible', screen: () => require('../onboarding/signUp/SignupScreen').SignupScreen },
  SignupPhoneNumber: {
    header: 'invisible',
    screen: () => require('../onboarding/signUp/PhoneNumberScreen').PhoneNumberScreen,
  },
  SignupCountryList: {
    header: 'openHeaderStyle',
    screen: () => require('../onboarding/signUp/CountryListScreen').CountryListScreen,
  },
  SignupEnterPIN: {
    header: 'invisible',
    screen: () => require('../onboarding/pin/PinVerificationScreen').PinVerificationScreen,
  },
  SignupEnterCompany: {
    header: 'invisible',
    screen: () => require('../onboarding/signUp/CompanyNameScreen').CompanyNameScreen,
  },
  SignupEnterEmail: {
    header: 'invisible',
    screen: () => require('../onboarding/signUp/EnterEmailScreen').EnterEmailScreen,
  },
  Conversations: {
    header: 'openHeaderStyle',
    screen: () => require('../conversations/list/ConversationsScreen').ConversationsScreen,
  },
  People: {
    header: 'openHeaderStyle',
    screen: () => require('../directory/people/PeopleScreen').PeopleScreen,
  },
  InvitePeople: {
    header: 'invisible',
    screen: () => require('../directory/invitations/InvitePeopleScreen').InvitePeopleScreen,
  },
  InviteContacts: {
    header: 'openHeaderStyle',
    screen: () => require('../directory/invitations/InviteContactsScreen').InviteContactsScreen,
  },
  Settings: { header: 'invisible', screen: () => require('../settings/menu/SettingsScreen').SettingsScreen },
  PersonalSettings: {
    header: 'invisible',
    screen: () => require('../settings/menu/PersonalSettingsScreen').PersonalSettingsScreen,
  },
  SettingsConnectedAccounts: {
    header: 'invisible',
    screen: () => require('../settings/accounts/ConnectedAccountsScreen').ConnectedAccountsScreen,
  },
  SettingsLocationAndLanguage: {
    header: 'invisible',
    screen: () => require('../settings/location/LocationAndLanguageScreen').LocationAndLanguageScreen,
  },
  SettingsCustomerService: {
    header: 'invisible',
    screen: () => require('../settings/customerService/CustomerServiceScreen').CustomerServiceScreen,
  },
  CsgAvailability: {
    header: 'invisible',
    screen: () => require('../inbox/availability/CsgAvailabilityScreen').CsgAvailabilityScreen,
  },
  CsgOptions: {
    header: 'invisible',
    screen: () => require('../inbox/availability/CsgOptionsScreen').CsgOptionsScreen,
  },
  SettingsNotifications: {
    header: 'invisible',
    screen: () =>
      require('../settings/notifications/NotificationsSettingsScreen').NotificationsSettingsScreen,
  },
  SettingsInAppNotifications: {
    header: 'invisible',
    screen: () => require('../settings/notifications/InAppNotificationsScreen').InAppNotificationsScreen,
  },
  SettingsChangePassword: {
    header: 'invisible',
    screen: () => require('../settings/password/ChangePasswordScreen').ChangePasswordScreen,
  },
  SettingsCalls: {
    header: 'invisible',
    screen: () => require('../settings/telephony/CallsSettingsScreen').CallsSettingsScreen,
  },
  IncomingCallsSettings: {
    header: 'invisible',
    screen: () => require('../settings/telephony/incoming/IncomingCallsScreen').IncomingCallsScreen,
  },
  AdvancedCallsSettings: {
    header: 'invisible',
    screen: () => require('../settings/telephony/advanced/AdvancedCallsScreen').AdvancedCallsScreen,
  },
  VoicemailSettings: {
    header: 'invisible',
    screen: () => require('../settings/telephony/voicemail/VoicemailScreen').VoicemailScreen,
  },
  CallMethod: {
    header: 'invisible',
    screen: () => require('../settings/telephony/CallMethodScreen').CallMethodScreen,
  },
  CallerId: {
    header: 'invisible',
    screen: () => require('../settings/telephony/callerId/CallerIdScreen').CallerIdScreen,
  },
  CallerIdOutgoing: {
    header: 'invisible',
    screen: () => require('../settings/telephony/callerId/CallerIdOutgoingScreen').CallerIdOutgoingScreen,
  },
  Timeline: { header: 'none', screen: () => require('../timeline/TimelineScreen').TimelineScreen },
  TimelineConversationSegmentInfoBox: {
    header: 'invisible',
    screen: () => require('../timeline/SegmentInfoScreen').SegmentInfoScreen,
  },
  CallerIdIncoming: {
    header: 'invisible',
    screen: () => require('../settings/telephony/callerId/CallerIdIncomingScreen').CallerIdIncomingScreen,
  },
  IpPhoneDetails: {
    header: 'defaultHeaderStyle',
    screen: () => require('../settings/telephony/advanced/IpPhoneDetailsScreen').IpPhoneDetailsScreen,
  },
  Conversation: {
    header: 'defaultHeaderStyle',
    screen: () => require('../conversations/conversation/ConversationScreen').ConversationScreen,
  },
  CreateCall: {
    header: 'openHeaderStyle',
    screen: () => require('../calls/create/CreateCallScreen').CreateCallScreen,
  },
  CreateConversation: {
    header: 'defaultHeaderStyle',
    screen: () => require('../conversations/create/CreateConversationScreen').CreateConversationScreen,
  },
  PersonDetails: {
    header: 'invisible',
    screen: () => require('../directory/person/PersonDetailsScreen').PersonDetailsScreen,
  },
  EditPersonDetails: {
    header: 'invisible',
    screen: () => require('../directory/profile/EditPersonDetailsScreen').EditPersonDetailsScreen,
  },
  ChoosePhoneLabel: {
    header: 'invisible',
    screen: () => require('../directory/profile/ChoosePhoneLabelScreen').ChoosePhoneLabelScreen,
  },
  VerifyPhoneNumber: {
    header: 'invisible',
    screen: () => require('../onboarding/pin/PinVerificationScreen').PinVerificationScreen,
  },
  VerifyPhoneNumberResult: {
    header: 'invisible',
    screen: () => require('../directory/profile/VerifyPhoneNumberResultScreen').VerifyPhoneNumberResultScreen,
  },
  GroupDetails: {
    header: 'invisible',
    screen: () => require('../directory/groups/GroupDetailsScreen').GroupDetailsScreen,
  },
  GroupMembers: {
    header: 'invisible',
    screen: () => require('../directory/groups/GroupMembersScreen').GroupMembersScreen,
  },
  TimelineWrapper: {
    header: 'invisible',
    screen: () => require('../timeline/TimelineScreen').TimelineScreen,
  },
  AddPeople: {
    header: 'defaultHeaderStyle',
    screen: () => require('../directory/groups/AddPeopleScreen').AddPeopleScreen,
  },
  Call: { header: 'spacer', screen: () => require('../calls/screen/CallScreen').CallScreen },
  DialPad: {
    header: 'openHeaderStyle',
    screen: () => require('../calls/dialPad/DialPadScreen').DialPadScreen,
  },
  CSG: { header: 'invisible', screen: () => require('../inbox/inboxes/InboxesScreen').InboxesScreen },
  CSGConversations: {
    header: 'invisible',
    screen: () => require('../inbox/inboxes/InboxScreen').InboxScreen,
  },
  CSGConversationsFilters: {
    header: 'openHeaderStyle',
    screen: () => require('../inbox/filters/FiltersScreen').FiltersScreen,
  },
  CSGAssignTo: {
    header: 'openHeaderStyle',
    screen: () => require('../inbox/assign/AssignToScreen').AssignToScreen,
  },
  CSGConversation: {
    header: 'defaultHeaderStyle',
    screen: () => require('../inbox/conversation/CsgConversationScreen').CsgConversationScreen,
  },
  Labels: {
    header: 'openHeaderStyle',
    screen: () => require('../inbox/labels/LabelsScreen').LabelsScreen,
  },
  LabelEdit: {
    header: 'openHeaderStyle',
    screen: () => require('../inbox/labels/LabelEditScreen').LabelEditScreen,
  },
  SubConversations: {
    header: 'invisible',
    screen: () => require('../conversations/threads/SubConversationsScreen').SubConversationsScreen,
  },
  SubConversation: {
    header: 'invisible',
    screen: () => require('../conversations/threads/SubConversationScreen').SubConversationScreen,
  },
  ParticipantInfo: {
    header: 'invisible',
    screen: () => require('../customers/information/ParticipantInfoScreen').ParticipantInfoScreen,
  },
  ParticipantDetails: {
    header: 'invisible',
    screen: () => require('../customers/details/ParticipantDetailsScreen').ParticipantDetailsScreen,
  },
  ParticipantDetailsEdit: {
    header: 'invisible',
    screen: () => require('../customers/details/ParticipantDetailsEditScreen').ParticipantDetailsEditScreen,
  },
  ParticipantEvents: {
    header: 'invisible',
    screen: () => require('../customers/events/ParticipantEventsScreen').ParticipantEventsScreen,
  },
  ParticipantEventDetails: {
    header: 'invisible',
    screen: () => require('../customers/events/ParticipantEventDetailsScreen').ParticipantEventDetailsScreen,
  },
  ParticipantConversations: {
    header: 'invisible',
    screen: () =>
      require('../customers/conversations/ParticipantConversationsScreen').ParticipantConversationsScreen,
  },
  ParticipantMergedConversations: {
    header: 'defaultHeaderStyle',
    screen: () => require('../customers/conversations/MergedConversationsScreen').MergedConversationsScreen,
  },
  ParticipantCompanyEdit: {
    header: 'openHeaderStyle',
    screen: () => require('../customers/companies/CompanyEditScreen').CompanyEditScreen,
  },
  ParticipantCompanies: {
    header: 'openHeaderStyle',
    screen: () => require('../customers/companies/CompaniesScreen').CompaniesScreen,
  },
  Notifications: {
    header: 'spacer',
    screen: () => require('../notifications/list/NotificationsScreen').NotificationsScreen,
  },
  NotificationCustomDetails: {
    header: 'invisible',
    screen: () => require('../notifications/TellFriendScreen').TellFriendScreen,
  },
  SelectSimpleOption: {
    header: 'openHeaderStyle',
    screen: () => require('../settings/pickers/SelectSimpleOptionScreen').SelectSimpleOptionScreen,
  },
  SelectDefaultMobileNumber: {
    header: 'openHeaderStyle',
    screen: () =>
      require('../settings/telephony/advanced/SelectDefaultMobileNumberScreen')
        .SelectDefaultMobileNumberScreen,
  },
  SelectCountry: {
    header: 'openHeaderStyle',
    screen: () => require('../settings/pickers/SelectCountryScreen').SelectCountryScreen,
  },
  SelectLanguage: {
    header: 'openHeaderStyle',
    screen: () => require('../settings/pickers/SelectLanguageScreen').SelectLanguageScreen,
  },
  SelectTimezone: {
    header: 'openHeaderStyle',
    screen: () => require('../settings/pickers/SelectTimezoneScreen').SelectTimezoneScreen,
  },
  SelectMaxConversations: {
    header: 'defaultHeaderStyle',
    screen: () =>
      require('../settings/customerService/SelectMaxConversationsScreen').SelectMaxConversationsScreen,
  },
  SMSSettings: {
    header: 'defaultHeaderStyle',
    screen: () => require('../settings/sms/SmsSettingsScreen').SmsSettingsScreen,
  },
  ActiveCalls: {
    header: 'invisible',
    screen: () => require('../calls/activeCalls/ActiveCallsScreen').ActiveCallsScreen,
  },
  CallTransfer: {
    header: 'openHeaderStyle',
    screen: () => require('../calls/transfer/CallTransferScreen').CallTransferScreen,
  },
  GlobalSearch: {
    header: 'openHeaderStyle',
    screen: () => require('../search/GlobalSearchScreen').GlobalSearchScreen,
  },
  SearchFileFilters: {
    header: 'openHeaderStyle',
    screen: () => require('../search/SearchFileFiltersScreen').SearchFileFiltersScreen,
  },
  LabelAssociatedWithConversations: {
    header: 'openHeaderStyle',
    screen: () => require('../search/labels/LabelResultsScreen').LabelResultsScreen,
  },
  SearchResultItemTypeLabelView: {
    header: 'openHeaderStyle',
    screen: () => require('../search/labels/LabelListScreen').LabelListScreen,
  },
  AddToCall: {
    header: 'openHeaderStyle',
    screen: () => require('../calls/addToCall/AddToCallScreen').AddToCallScreen,
  },
  InAppWebPage: {
    header: 'nativeHeaderStyle',
    screen: () => require('../shell/links/InAppWebPage').InAppWebPage,
  },
  AddFreeCredit: {
    header: 'openHeaderStyle',
    screen: () => require('../directory/credit/AddFreeCreditScreen').AddFreeCreditScreen,
  },
} satisfies Record<string, Route>;

export type RouteName = keyof typeof routes;

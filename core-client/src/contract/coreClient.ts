import type { AccountService } from './account.ts';
import type { CallService } from './calls.ts';
import type { ChatConnection } from './chatClient.ts';
import type { ContactService } from './contacts.ts';
import type { ConversationsService } from './conversations.ts';
import type { CsgService } from './customers.ts';
import type { ErrorCodes } from './errorCodes.ts';
import type { EventsHub } from './events.ts';
import type { InviteService } from './invitations.ts';
import type { LabelService } from './labels.ts';
import type { OutgoingMessage, OutgoingSms } from './messages.ts';
import type { OpenGraphService } from './openGraph.ts';
import type { LanguageService, LocationService } from './places.ts';
import type { SearchService } from './search.ts';
import type { AuthService } from './session.ts';
import type { VirtualNumbersService, VoiceAppService } from './telephony.ts';
import type { EventsService } from './usage.ts';
import type { UserService } from './users.ts';

export interface CoreClientSettings {
  accessToken?: string | null;
  refreshToken?: string | null;
  client_id: 'kalvora-android' | 'kalvora-ios';
  secret: string;
  /** The service's address, such as "http://127.0.0.1:8090". */
  CORE_ENV: string;
  /**
   * Asked for each unanswered message before a new connection sends it by itself, with the time at which the user last
   * sent it. One that may not go waits for `resendMessage`.
   */
  mayResend?(message: OutgoingMessage | OutgoingSms, askedAt: number): boolean | Promise<boolean>;
}

export interface Services {
  readonly Auth: AuthService;
  readonly User: UserService;
  readonly Account: AccountService;
  readonly Conversations: ConversationsService;
  readonly Call: CallService;
  readonly Csg: CsgService;
  readonly LabelService: LabelService;
  readonly SearchService: SearchService;
  readonly InviteService: InviteService;
  readonly LocationService: LocationService;
  readonly VirtualNumbers: VirtualNumbersService;
  readonly VoiceApp: VoiceAppService;
  readonly EventsService: EventsService;
  readonly ContactService: ContactService;
  readonly OpenGraph: OpenGraphService;
  readonly Language: LanguageService;
}

/** The app's only way to the service: one instance for the life of the process. */
export interface CoreClientContract extends Services {
  readonly XMPP: ChatConnection;
  readonly Events: EventsHub;
  readonly ErrorCodes: typeof ErrorCodes;
}

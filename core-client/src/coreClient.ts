/*
 * Assembles the client that the app uses from one transport, one set of sessions and one event
 * emitter. A call to a service becomes an operation name and an argument list, which `Sessions`
 * sends and answers. Where a service needs more than that, its object starts from the plain remote
 * functions and then adds or replaces some. Uploads and picture addresses go by HTTP addresses
 * below the transport's `filesAddress`. The sign-in functions run through the same `Sessions`, so
 * the other services work with the session that these begin.
 */
import { ChatConnection } from './chatConnection.ts';
import type {
  AccountService,
  AuthService,
  CallService,
  ContactService,
  ConversationsService,
  CoreClientContract,
  CoreClientSettings,
  CoreEvents,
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
import { ErrorCodes, EVENTS } from './contract/index.ts';
import { Emitter } from './emitter.ts';
import { notSignedIn } from './failure.ts';
import { fileRoutes } from './files.ts';
import type { RemoteServices, ServiceName } from './operations.ts';
import { remoteService } from './remote.ts';
import { RequestLink } from './requestLink.ts';
import { Sessions } from './sessions.ts';
import { transportFor } from './transport.ts';
import { Uploads } from './uploads.ts';

class EventsHub extends Emitter<CoreEvents> {
  readonly EVENTS = EVENTS;
}

export class CoreClient implements CoreClientContract {
  readonly Events = new EventsHub();
  readonly ErrorCodes = ErrorCodes;
  readonly XMPP: ChatConnection;

  readonly Auth: AuthService;
  readonly User: UserService;
  readonly Conversations: ConversationsService;
  readonly Csg: CsgService;
  readonly InviteService: InviteService;
  readonly Account: AccountService;
  readonly Call: CallService;
  readonly LabelService: LabelService;
  readonly SearchService: SearchService;
  readonly LocationService: LocationService;
  readonly VirtualNumbers: VirtualNumbersService;
  readonly VoiceApp: VoiceAppService;
  readonly EventsService: EventsService;
  readonly ContactService: ContactService;
  readonly OpenGraph: OpenGraphService;
  readonly Language: LanguageService;

  /**
   * The four named settings are taken out, and whatever remains counts as saved tokens. A new
   * setting must therefore be named here too, or it ends up among the tokens.
   */
  constructor({ CORE_ENV, client_id, mayResend, secret, ...savedTokens }: CoreClientSettings) {
    const transport = transportFor(CORE_ENV);
    const sessions = new Sessions(
      new RequestLink(transport),
      { id: client_id, secret },
      this.Events,
      savedTokens,
    );
    // `remoteService` calls `ask` as a bare function, so it has to be bound to `sessions`.
    // `Call.hold(x)` then arrives as `ask('Call.hold', [x])`.
    const remote = <Service extends ServiceName>(service: Service) =>
      remoteService(service, sessions.ask.bind(sessions));
    const filesAddress = (route: string) => transport.filesAddress + route;
    const uploads = new Uploads(this.Events);
    const send = <Answer>(route: string, form: FormData) =>
      sessions.untilLeft((session) => uploads.send<Answer>(session, filesAddress(route), form));

    this.XMPP = new ChatConnection(transport, sessions, this.Events, mayResend);
    this.Auth = makeAuth(remote('Auth'), sessions, filesAddress);
    this.User = {
      ...remote('User'),
      setAvatar: (form) => send(fileRoutes.pictureUpload, form),
      getAvatarUrl: (userId, size) => filesAddress(fileRoutes.userPicture(userId, size)),
    };
    this.Conversations = {
      ...remote('Conversations'),
      uploadFile: (form, conversationId) => send(fileRoutes.fileUpload(conversationId), form),
    };
    // Both functions below also exist among the remote ones, so they must follow the spread to
    // replace them. They send the same operations, but through `askAbout`, with the participant's
    // id in front.
    this.Csg = {
      ...remote('Csg'),
      getParticipantDetails: (id) => sessions.askAbout(id, 'Csg.getParticipantDetails', [id]),
      saveParticipantDetails: (customer) =>
        sessions.askAbout(customer.participant_id, 'Csg.saveParticipantDetails', [customer]),
    };
    this.InviteService = {
      ...remote('InviteService'),
      // The invitation reaches `keepGuest` before the caller gets it. If the request fails, the
      // `await` throws and nothing is kept.
      async getConversationInviteInfo(linkToken) {
        const invitation = await sessions.ask('InviteService.getConversationInviteInfo', [linkToken]);
        sessions.keepGuest(invitation);
        return invitation;
      },
    };
    this.Account = remote('Account');
    this.Call = remote('Call');
    this.LabelService = remote('LabelService');
    this.SearchService = remote('SearchService');
    this.LocationService = remote('LocationService');
    this.VirtualNumbers = remote('VirtualNumbers');
    this.VoiceApp = remote('VoiceApp');
    this.EventsService = remote('EventsService');
    this.ContactService = remote('ContactService');
    this.OpenGraph = remote('OpenGraph');
    this.Language = remote('Language');
  }
}

function makeAuth(
  remote: RemoteServices['Auth'],
  sessions: Sessions,
  filesAddress: (route: string) => string,
): AuthService {
  // Hands `signIn` a function instead of a running request, so the request starts only when
  // `signIn` calls it.
  const signingIn =
    <Args extends unknown[]>(operation: (...args: Args) => Promise<TokenSet>) =>
    (...args: Args) =>
      sessions.signIn(() => operation(...args));

  return {
    ...remote,
    login: signingIn(remote.login),
    socialLogin: signingIn(remote.socialLogin),
    verifySignup: signingIn(remote.verifySignup),
    createSocialSignup: signingIn(remote.createSocialSignup),
    // `mayReplaceUser` stays in the client and is not sent. The token is returned only if there is
    // one and `beginByLink` has accepted it; otherwise the caller gets the path alone.
    async verifySSO(linkToken, mayReplaceUser) {
      const { path, token } = await remote.verifySSO(linkToken);
      return token && (await sessions.beginByLink(token, mayReplaceUser)) ? { path, token } : { path };
    },

    logout: () => sessions.signOut(),
    // Being `async`, it reports a missing session as a rejected promise and does not throw at the
    // call.
    async manualRefreshToken() {
      if (!sessions.current) {
        throw notSignedIn();
      }
      await sessions.current.renew();
    },
    // "17@host" gives "17", and a text without "@" is used whole. `split` yields at least one
    // element, so the `!` holds.
    getParticipantAvatarUrl: (customer, size) =>
      filesAddress(fileRoutes.customerPicture(customer.split('@')[0]!, size)),
  };
}

import type { ArchiveId } from 'core-client';
import { Country } from '../../app/location/Country';
import { SpokenLanguage } from '../../app/location/SpokenLanguage';
import type { Timezone } from '../../app/location/Timezone';
import { fill, Model, saved, savedFieldsOf, savedModel, toJson, toRecord } from '../../app/state/model';
import type { SmsSettings } from '../../conversations/conversation/SmsSettings';
import type { LabelType } from '../../inbox/labels/LabelType';
import { Conversation } from '../../messaging/conversations/Conversation';
import { ConversationMessages } from '../../messaging/conversations/ConversationMessages';
import { CsgConversation, type SeenCase } from '../../messaging/conversations/CsgConversation';
import type { Message } from '../../messaging/messages/Message';
import type { XmppNotification } from '../../notifications/feed/XmppNotification';
import type { SignupMethod } from '../../onboarding/signUp/finishSignup';
import type { AnyPerson } from '../../people/AnyPerson';
import { Contact } from '../../people/contacts/Contact';
import { Company } from '../../people/customers/Company';
import { Participant } from '../../people/customers/Participant';
import type { Csg } from '../../people/groups/Csg';
import { conversationPersonDeserializer } from '../../people/members/conversationPersonSerializers';
import { UserPhone } from '../../people/phones/UserPhone';
import type { Person } from '../../people/team/Person';
import type { SelectSimpleOptions } from '../../settings/pickers/SelectSimpleOptions';
import type { ConversationSegment } from '../../timeline/ConversationSegment';
import type { ConversationRedirectData } from '../links/LinkedConversation';
import type { StackRoute } from './StackState';

/**
 * The route parameters that survive a restart. What a restored route holds are copies of the models it was given,
 * so it is a record of its own kind: the same route asked for again opens on the living ones.
 */
export class RouteParams extends Model {
  /** A phone contact doesn't come back. */
  @savedModel<AnyPerson>(conversationPersonDeserializer)
  accessor conversationPerson: AnyPerson | null | undefined;
  @savedModel(() => Contact) accessor contact: Contact | null | undefined;
  @savedModel(() => Conversation) accessor conversation: Conversation | null | undefined;
  @savedModel(() => CsgConversation) accessor csgConversation: CsgConversation | null | undefined;
  @savedModel(() => Conversation) accessor subConversation: Conversation | null | undefined;
  @savedModel(() => Participant) accessor participant: Participant | null | undefined;
  @savedModel(() => Company) accessor company: Company | null | undefined;
  @savedModel(() => Country) accessor country: Country | null | undefined;
  @savedModel(() => SpokenLanguage) accessor language: SpokenLanguage | null | undefined;
  @savedModel(() => UserPhone) accessor phone: UserPhone | null | undefined;
  /** A plain record, as the service gave it. */
  @saved accessor event: Readonly<Record<string, unknown>> | undefined;
  // The models of rooms that stand on this one are loaded when such a route comes back.
  @savedModel<LabelType>(() => require('../../inbox/labels/LabelType').LabelType)
  accessor labelType: LabelType | null | undefined;
  @savedModel<SmsSettings>(() => require('../../conversations/conversation/SmsSettings').SmsSettings)
  accessor smsSettings: SmsSettings | null | undefined;
  @savedModel<SelectSimpleOptions>(
    () => require('../../settings/pickers/SelectSimpleOptions').SelectSimpleOptions,
  )
  accessor selectSimpleOptions: SelectSimpleOptions | null | undefined;

  @saved accessor creatingConvInProgress: boolean | undefined;
  @saved accessor hasSelectedPeople: boolean | undefined;
  @saved accessor searchText: string | undefined;
  @saved accessor searchEnabled: boolean | undefined;
  @saved accessor callId: string | undefined;
  @saved accessor isUserItself: boolean | undefined;
  @saved accessor userInbox: boolean | undefined;
  @saved accessor inviteBy: string | undefined;
  @saved accessor inviteMode: string | undefined;
  @saved accessor isPrivate: boolean | undefined;
  @saved accessor pinMode: string | undefined;
  @saved accessor conversationMode: string | undefined;
  @saved accessor conversationId: string | undefined;
  @saved accessor isFromDialpad: boolean | undefined;
  @saved accessor isContactsTab: boolean | undefined;
  @saved accessor url: string | undefined;
  @saved accessor relativePathToSSO: string | undefined;
  @saved accessor title: string | undefined;
  /** Of the link that has led here. */
  @saved accessor token: string | undefined;
}

type SavedParams = Omit<RouteParams, keyof Model>;

/** What a screen is handed for the moment: gone after a restart. */
export interface PassingParams {
  /** How the screen comes in. */
  transition?: 'modal' | 'slide-to-left' | 'slide-to-right';
  hideCallButton?: boolean;
  guestUserInvitationParams?: { email?: string; firstName?: string; lastName?: string };
  /** What the user saw of the customer's conversation on choosing to hand it over. */
  seen?: SeenCase;
  /** Of the message that a search has found in the conversation. */
  messageParams?: { archiveId: ArchiveId };
  /** A notice that has a screen of its own. */
  notification?: XmppNotification;
  /** Whose labels are chosen, in place of its conversation's. */
  message?: Message;
  timezone?: Timezone;
  /** A part of a conversation's timeline. */
  segment?: ConversationSegment;
  /** Chosen from the start. */
  user?: Person;
  /** Whose availability is set. */
  csg?: Csg;
  isOpen?: boolean;
  /** It has come from outside over what the user is doing, and leads back there alone. */
  cameFromOutside?: boolean;
  /** Where the user was before. */
  previousRoute?: StackRoute;
  conversationRedirectData?: ConversationRedirectData;
  signupMethod?: SignupMethod;
  /** One of the user's phones, as the open form has it. */
  editedPhone?: UserPhone;
  /** Names the PIN that was sent to one of the user's numbers. */
  id?: string;
}

/** The parameters of a route as its opener gives them: a plain record. */
export type GivenParams = Partial<SavedParams> & PassingParams;

export type ParamName = keyof GivenParams;

export type ParamsWith<Needed extends ParamName> = GivenParams & {
  [Name in Needed]: NonNullable<GivenParams[Name]>;
};

const SAVED_NAMES = savedFieldsOf(new RouteParams()).map(({ name }) => name as keyof SavedParams);

/** What of the parameters outlives a restart, as a JSON value. */
export function savedParams(params: GivenParams | RouteParams): Record<string, unknown> {
  return params instanceof RouteParams
    ? toRecord(params)
    : Object.fromEntries(SAVED_NAMES.map((name) => [name, toSaved(params[name])]));
}

/**
 * The messages of a conversation are saved with its store, and the living one is shown after a restart. Only one that
 * the service doesn't know yet may have no other place.
 */
const SAVED_ELSEWHERE = ['messages', 'olderMessagesBuffer'];

function toSaved(value: unknown): unknown {
  return value instanceof ConversationMessages && !value.isNew
    ? toRecord(value, SAVED_ELSEWHERE)
    : toJson(value);
}

export function restoreParams(record: Record<string, unknown>): RouteParams {
  const params = new RouteParams();
  fill(params, record);
  return params;
}

/** The parameters with some of them replaced or added. */
export function withParams(
  params: GivenParams | RouteParams | null | undefined,
  added: GivenParams,
): GivenParams {
  const held =
    params instanceof RouteParams
      ? Object.fromEntries(SAVED_NAMES.map((name) => [name, params[name]]))
      : params;
  return { ...held, ...added };
}

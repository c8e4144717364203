import type { CallSettings as CallSettingsRecord } from 'core-client';
import { Model, observed } from '../../app/state/model';

type Incoming = CallSettingsRecord['incoming'];

/** Where an incoming call goes first, how long it rings there, and whose number the user sees. */
export class IncomingFirstAction extends Model {
  @observed accessor show: Incoming['first_action']['show'] | '' = '';
  @observed accessor action: Incoming['first_action']['action'] | '' = '';
  /** Seconds. */
  @observed accessor ringTime = '';
  @observed accessor to: Incoming['first_action']['to'] | '' = '';
  @observed accessor id = '';

  static deserialize({ show, action, ring_time, to, id }: Incoming['first_action']): IncomingFirstAction {
    return Object.assign(new IncomingFirstAction(), { show, action, ringTime: ring_time, to, id });
  }

  toJSON() {
    const { show, action, ringTime, to, id } = this;
    return { show, action, ring_time: ringTime, to, id };
  }
}

/** Where the call goes when nobody answers there. */
export class IncomingSecondAction extends Model {
  @observed accessor action: Incoming['second_action']['action'] | '';
  @observed accessor to: Incoming['second_action']['to'] | '';
  @observed accessor id: string;

  constructor({ action, to, id }: Incoming['second_action']) {
    super();
    this.action = action;
    this.to = to;
    this.id = id;
  }

  toJSON() {
    const { action, to, id } = this;
    return { action, to, id };
  }
}

/** Whether the app rings before all that. */
export class IncomingStandardAction extends Model {
  @observed accessor action: Incoming['standard_action']['action'] | '' = '';
  @observed accessor ringTime = '';
  @observed accessor to: Incoming['standard_action']['to'] | '' = '';

  static deserialize({ action, ring_time, to }: Incoming['standard_action']): IncomingStandardAction {
    return Object.assign(new IncomingStandardAction(), { action, ringTime: ring_time, to });
  }

  toJSON() {
    const { action, ringTime, to } = this;
    return { action, ring_time: ringTime, to };
  }
}

/** What others see of the user's number. */
export class OutgoingCallSettings extends Model {
  @observed accessor show: CallSettingsRecord['outgoing']['show'] | '' = '';
  @observed accessor callthruPin = '';

  static deserialize({ show, callthru_pin }: CallSettingsRecord['outgoing']): OutgoingCallSettings {
    return Object.assign(new OutgoingCallSettings(), { show, callthruPin: callthru_pin });
  }

  toJSON() {
    const { show, callthruPin } = this;
    return { show, callthru_pin: callthruPin };
  }
}

/** How the user's calls are routed. It is saved as a whole, so a change is made to a copy and takes its place. */
export class CallSettings extends Model {
  @observed accessor incoming: {
    readonly firstAction: IncomingFirstAction;
    readonly secondAction: IncomingSecondAction;
    readonly standardAction: IncomingStandardAction;
  };
  @observed accessor outgoing: OutgoingCallSettings;

  constructor({ incoming, outgoing }: Pick<CallSettings, 'incoming' | 'outgoing'>) {
    super();
    this.incoming = incoming;
    this.outgoing = outgoing;
  }

  /** Fails when a part is missing: saved again, the document would have lost it. */
  static deserialize({ incoming, outgoing }: CallSettingsRecord): CallSettings {
    return new CallSettings({
      incoming: {
        firstAction: IncomingFirstAction.deserialize(incoming.first_action),
        secondAction: new IncomingSecondAction(incoming.second_action),
        standardAction: IncomingStandardAction.deserialize(incoming.standard_action),
      },
      outgoing: OutgoingCallSettings.deserialize(outgoing),
    });
  }

  /** As the service takes it. */
  toJSON(): CallSettingsRecord {
    const { firstAction, secondAction, standardAction } = this.incoming;
    return {
      incoming: {
        second_action: secondAction.toJSON(),
        first_action: firstAction.toJSON(),
        standard_action: standardAction.toJSON(),
      },
      outgoing: this.outgoing.toJSON(),
    } as CallSettingsRecord;
  }
}

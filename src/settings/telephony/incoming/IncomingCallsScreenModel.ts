/*
 * Holds what the incoming calls screen shows and turns presses and typing into changes of the call
 * settings. A target that needs no id is saved at once; one that does waits in `unfinished`, where
 * it takes precedence over the saved settings until `save` sends it. Pickers open through
 * `choose`, which reacts to their selected value, while typed ids pass through `typeId` and then
 * `onIdTyped`. Labels are looked up in the same option lists that the pickers get.
 */
import { reaction } from 'mobx';
import { intl } from '../../../app/language/intl';
import { emptyMap } from '../../../app/state/model';
import type { ScreenNavigation } from '../../../shell/navigation/ScreenNavigation';
import { SelectSimpleOptions } from '../../pickers/SelectSimpleOptions';
import { CallRoutingScreenModel } from '../CallRoutingScreenModel';
import {
  actionFor,
  CALLS_AS_WEB_CALLS_OFF,
  CALLS_AS_WEB_CALLS_ON,
  FORWARD_CALLS_TO_FIRST,
  FORWARD_CALLS_TO_THEN_OPTIONS,
  needsId,
  RING_FOR_OPTIONS,
} from './routingOptions';

/** Where a call goes first, and where it goes when nobody answers there. */
export type Section = 'firstAction' | 'secondAction';

/**
 * Speaks in the pickers' values: a call that ends has `disconnect` as its `to`, where the settings
 * hold an empty one.
 */
interface Destination {
  to: string;
  /** Which phone, person, voice app or number, if `to` leaves that open. */
  id: string;
}

interface Option {
  label: string;
  value: string;
}

export class IncomingCallsScreenModel extends CallRoutingScreenModel {
  private readonly navigation: ScreenNavigation;
  /** Destinations that still lack their id. Until they have it, calls go where the service knows. */
  private readonly unfinished = emptyMap<Destination>();

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
  }

  protected override onShown(): void {
    super.onShown();
    // Sends what is typed but not yet saved when the screen goes. Without an entry, or with a
    // blank id, `onIdTyped` does nothing.
    this.untilGone(() => {
      this.onIdTyped('firstAction');
      this.onIdTyped('secondAction');
    });
  }

  get isWebCallFirst(): boolean {
    return this.settings?.incoming.standardAction.to === CALLS_AS_WEB_CALLS_ON;
  }

  get isRingTimeOffered(): boolean {
    // A target that is picked but not saved decides first: `user` means `forward` and hides the
    // ring time, `phone` means `ring` and keeps it. Otherwise the saved action counts.
    const to = this.unfinished.get('firstAction')?.to;
    return (to ? actionFor(to) : this.settings?.incoming.firstAction.action) === 'ring';
  }

  get ringTimeLabel(): string {
    return labelOf(this.settings?.incoming.firstAction.ringTime, RING_FOR_OPTIONS(intl));
  }

  destinationOf(section: Section): Destination {
    const unfinished = this.unfinished.get(section);
    if (unfinished || !this.settings) {
      return unfinished ?? { to: '', id: '' };
    }
    const { action, to, id } = this.settings.incoming[section];
    // Only the second section can end a call. There `ring` with an empty `to` also reads as
    // `disconnect`, so the label is "Disconnect" and not blank.
    const isEnd = section === 'secondAction' && (action === 'disconnect' || !to);
    return { to: isEnd ? 'disconnect' : to, id };
  }

  targetLabel(section: Section): string {
    return labelOf(this.destinationOf(section).to, this.targetsOf(section));
  }

  /**
   * Empty for `phnum` and `sip`, which have no options to look in; the screen shows their `id`
   * directly.
   */
  idLabel(section: Section): string {
    const { to, id } = this.destinationOf(section);
    return labelOf(id, this.idsOf(to));
  }

  handleChangeCallsAsWebCalls = (): void => {
    // Worked out before `change` runs, so the press sets the opposite of what the switch showed.
    const to = this.isWebCallFirst ? CALLS_AS_WEB_CALLS_OFF : CALLS_AS_WEB_CALLS_ON;
    this.change(({ incoming }) => {
      incoming.standardAction.to = to;
    });
  };

  chooseRingTime = (): void =>
    this.choose(RING_FOR_OPTIONS(intl), this.settings?.incoming.firstAction.ringTime, (ringTime) =>
      this.change(({ incoming }) => {
        incoming.firstAction.ringTime = ringTime;
      }),
    );

  chooseTarget(section: Section): void {
    this.choose(this.targetsOf(section), this.destinationOf(section).to, (to) => {
      // Picking `user` only notes the target and leaves the service as it is, while `voicemail` is
      // complete and is saved straight away.
      if (needsId(to)) {
        this.unfinished.set(section, { to, id: '' });
      } else {
        this.save(section, { to, id: '' });
      }
    });
  }

  chooseId(section: Section): void {
    // `to` is fixed when the picker opens, so the chosen id is saved with the target whose options
    // were listed.
    const { to, id } = this.destinationOf(section);
    this.choose(this.idsOf(to), id, (chosen) => this.save(section, { to, id: chosen }));
  }

  typeId(section: Section, id: string): void {
    // Editing a saved number makes an unfinished entry with the same target, which then holds the
    // text at every keystroke.
    this.unfinished.set(section, { to: this.destinationOf(section).to, id });
  }

  /** The field has been left. */
  onIdTyped(section: Section): void {
    // A blank id is not sent and stays unfinished. After a successful save the entry is gone, so
    // leaving the field and then the screen does not send it twice.
    const typed = this.unfinished.get(section);
    const id = typed?.id.trim();
    if (typed && id) {
      this.save(section, { ...typed, id });
    }
  }

  private targetsOf(section: Section): Option[] {
    return section === 'firstAction' ? FORWARD_CALLS_TO_FIRST(intl) : FORWARD_CALLS_TO_THEN_OPTIONS(intl);
  }

  private idsOf(target: string): Option[] {
    const { userStore, voiceAppsStore } = this.stores;
    switch (target) {
      case 'phone':
        return userStore.phones
          .filter((phone) => phone.isRegular)
          .map(({ id, number }) => ({ label: number, value: id }));
      case 'user':
        return voiceAppsStore.getVoiceAppUsersList;
      case 'voiceapp':
        return voiceAppsStore.parsedVoiceAppsList;
      default:
        return [];
    }
  }

  private choose(options: Option[], selectedValue = '', onChosen: (value: string) => void): void {
    const selectSimpleOptions = new SelectSimpleOptions({ options, selectedValue });
    // `reaction` ignores the value it starts with and runs only on a change, so opening a picker
    // or picking the same option again saves nothing.
    this.untilGone(
      reaction(
        () => selectSimpleOptions.selectedValue,
        (value) => onChosen(String(value)),
      ),
    );
    this.navigation.navigate('SelectSimpleOption', { selectSimpleOptions });
  }

  private async save(section: Section, destination: Destination): Promise<void> {
    const { to, id } = destination;
    // Removed before the wait, so an entry that is there afterwards must be newer, such as text
    // typed meanwhile, and is not overwritten by `former`.
    const former = this.unfinished.get(section);
    this.unfinished.delete(section);
    const isSaved = await this.change(({ incoming }) => {
      const action = actionFor(to);
      // Overwrites three fields and leaves the rest of the record, such as the ring time, alone.
      // `disconnect` is stored as the action with an empty `to`.
      Object.assign(incoming[section], { action, to: action === 'disconnect' ? '' : to, id });
    });
    if (!isSaved && former && !this.unfinished.has(section)) {
      // What was picked goes back, so that it can be picked again. What was typed stays, and goes out when the field or
      // the screen is left.
      this.unfinished.set(section, former);
    }
  }
}

/**
 * Gives an empty string when the value is missing or not among the options, as with a ring time of
 * `11`.
 */
function labelOf(value: string | undefined, options: Option[]): string {
  return options.find((option) => option.value === value)?.label ?? '';
}

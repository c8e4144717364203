/*
 * Loads the questions about a call's quality, collects the answers and sends them to the call
 * service. Loading comes first, since it brings both the questions and the version that is sent
 * with the answers. Answers are kept apart from the questions, by option number, and the two are
 * joined only on sending. Errors of both requests go to handleApiError.
 */
import type { FeedbackQuestions } from 'core-client';
import { action, runInAction } from 'mobx';
import { Platform } from 'react-native';
import { formatDateToISO } from '../../app/dates/dateHelpers';
import { handleApiError } from '../../app/errors/apiErrors';
import { readRecords } from '../../app/records/readRecords';
import { ScreenModel } from '../../app/ScreenModel';
import { getCoreClient } from '../../app/session/coreClient';
import { emptyMap, observed } from '../../app/state/model';
import { device } from '../../platform/device/device';
import type { Call } from '../call/Call';

export type FeedbackOption = FeedbackQuestions['list'][number];

/** The user's feedback on the quality of a call. */
export class CallFeedbackModel extends ScreenModel {
  /** What may have gone wrong, as the service asks for it. */
  @observed accessor options: readonly FeedbackOption[] = [];
  @observed accessor optionsLoadingInProgress = false;
  @observed accessor submitFeedbackInProgress = false;
  /** By the options' numbers: yes or no, or what was typed. */
  readonly answers = emptyMap<boolean | string>();

  readonly call: Call;
  /**
   * Set together with the options, so that the answers go out with the version of the list they
   * belong to.
   */
  private optionsVersion = '';
  private readonly onFeedbackSent: () => void;

  constructor(call: Call, onFeedbackSent: () => void) {
    super();
    this.call = call;
    this.onFeedbackSent = onFeedbackSent;
  }

  /**
   * Also false while the list is loaded again, though the earlier options are still held, and
   * false for an empty list.
   */
  get optionsLoaded(): boolean {
    return this.options.length > 0 && !this.optionsLoadingInProgress;
  }

  answer = action((option: FeedbackOption, answer: boolean | string): void => {
    this.answers.set(option.option_number, answer);
  });

  loadFeedbackOptions = async (): Promise<void> => {
    this.optionsLoadingInProgress = true;
    try {
      const { Call: service } = await getCoreClient();
      const { list, optionsetversion } = await service.getFeedbackQuestions(this.stores.userStore.language!);
      // After an await the code runs outside any action, so the two assignments are wrapped to
      // take effect as one change. The answers aren't touched, and those given before a second
      // loading remain.
      runInAction(() => {
        this.options = readRecords(list, (option) => option);
        this.optionsVersion = optionsetversion;
      });
    } catch (error) {
      handleApiError({ error });
    }
    this.optionsLoadingInProgress = false;
  };

  onSendFeedbackClick = async (): Promise<void> => {
    const { answers, call, options } = this;
    this.submitFeedbackInProgress = true;
    try {
      const { Call: service } = await getCoreClient();
      // Marked options go out as joined numbers: 3 yes, 5 no and 7 yes give '3,7'. Typed ones go
      // out as pairs of number and text, without those left empty. Both follow the order of the
      // options and not that in which the user answered, which the map would give.
      await service.addFeedback({
        user_id: this.stores.userStore.id!,
        call_identifier: call.id,
        calling_number: call.callingNumber ?? '',
        called_number: call.calledNumber ?? '',
        call_type: call.connectionType,
        client_type: Platform.OS === 'android' ? 'android' : 'ios',
        os_version: Platform.Version,
        client_version: device.appVersion,
        call_timestamp: formatDateToISO(new Date()),
        optionset_version: this.optionsVersion,
        selected_options: options
          .filter(({ option_number, option_type }) => option_type === 'boolean' && answers.get(option_number))
          .map(({ option_number }) => option_number)
          .join(','),
        values: options
          .filter(({ option_number, option_type }) => option_type === 'string' && answers.get(option_number))
          .map(({ option_number }) => ({ option_number, option_value: String(answers.get(option_number)) })),
      });
      // Race: the user may have left this screen, and the one that is shown now must not close.
      if (!this.isGone) {
        this.onFeedbackSent();
      }
    } catch (error) {
      handleApiError({ error });
    }
    // Reached after a failure as well, so the button stops loading; the answers are kept for
    // another try.
    this.submitFeedbackInProgress = false;
  };
}

/*
 * Puts the guard's question on screen for as long as the guard holds a postponed call. Yes hands
 * over to continueDifferentCall, which starts that call. No and closing both run onClose, and its
 * owner has to reset the guard there, because the visibility depends on the guard alone.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { commonMessages } from '../../app/language/commonMessages';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import type { ActiveCallGuard } from './ActiveCallGuard';
import { callOptionsMessages } from './texts';

/** Asks whether the user wants to leave the present call for a new one. */
export const ActiveCallDialog = observer(
  ({ guard, onClose }: { guard: ActiveCallGuard; onClose: () => void }) => {
    const { formatMessage } = useIntl();
    // The setting changes the wording of the question, while both buttons do the same in either
    // case.
    const { callsTransferHidden } = StoreAwareModel.stores.appViewSettingsStore;
    const { differentCallBody, differentCallBodyWithoutHoldSupport } = callOptionsMessages;
    return (
      <ModalDialog
        name="call-different-active-call"
        visible={guard.differentCallDialogVisible}
        body={formatMessage(callsTransferHidden ? differentCallBodyWithoutHoldSupport : differentCallBody)}
        buttons={[
          { id: 1, text: formatMessage(commonMessages.no), callback: onClose },
          { id: 2, text: formatMessage(commonMessages.yes), callback: guard.continueDifferentCall },
        ]}
        onClose={onClose}
      />
    );
  },
);

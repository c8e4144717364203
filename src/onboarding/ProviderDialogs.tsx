/*
 * Places a full-height progress dialog and LinkedIn's sign-in dialog next to each other, each
 * shown by its own flag. Nothing is kept here: the flags belong to the caller, whose handlers have
 * to lower them, since closing, success and failure are merely passed on.
 */
import { observer } from 'mobx-react-lite';
import { ModalDialog } from '../ui/dialogs/ModalDialog';
import { LinkedInAuthDialog } from './linkedIn/LinkedInAuthDialog';

interface ProviderDialogsProps {
  social: {
    onProgressDialogVisible: boolean;
    linkedInDialogVisible: boolean;
    onLinkedInDialogClose: () => void;
    onLinkedInDialogSuccess: (code: string) => void;
    onLinkedInDialogError: () => void;
  };
  progressName: string;
}

/** What covers the form while the person gets in with an account elsewhere. */
export const ProviderDialogs = observer(({ social, progressName }: ProviderDialogsProps) => (
  <>
    <ModalDialog name={progressName} visible={social.onProgressDialogVisible} fullHeight progress />
    <LinkedInAuthDialog
      visible={social.linkedInDialogVisible}
      onCancel={social.onLinkedInDialogClose}
      onSuccess={social.onLinkedInDialogSuccess}
      onError={social.onLinkedInDialogError}
    />
  </>
));

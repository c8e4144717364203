import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { randomUUID } from '../../platform/device/randomUUID';
import { socialSignIn } from '../../platform/links/socialSignIn';
import { WebView } from '../../platform/links/WebView';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { getAuthorizationUrl, readAnswer } from './linkedInAuthorization';

interface Answers {
  /** `code`: what the service learns the person's LinkedIn account with. */
  onSuccess: (code: string) => void;
  onError: (reason: string) => void;
}

interface LinkedInAuthDialogProps extends Answers {
  visible: boolean;
  onCancel: () => void;
}

/** Lets somebody sign in at LinkedIn. The owner hides it when it has answered. */
export function LinkedInAuthDialog({ visible, onCancel, onSuccess, onError }: LinkedInAuthDialogProps) {
  return (
    <ModalDialog name="linkedin" visible={visible} fullHeight closeButton onClose={onCancel}>
      {socialSignIn.linkedIn ? (
        <StandIn askForIdentity={socialSignIn.linkedIn} onSuccess={onSuccess} onCancel={onCancel} />
      ) : (
        <LinkedInPage onSuccess={onSuccess} onError={onError} />
      )}
    </ModalDialog>
  );
}

interface StandInProps extends Pick<LinkedInAuthDialogProps, 'onSuccess' | 'onCancel'> {
  askForIdentity: NonNullable<typeof socialSignIn.linkedIn>;
}

/** Its token passes for the code that LinkedIn's page would give. */
function StandIn({ askForIdentity, onSuccess, onCancel }: StandInProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once for each showing
  useEffect(() => {
    askForIdentity().then((identity) => (identity ? onSuccess(identity.accessToken) : onCancel()));
  }, []);
  return null;
}

/** Stale response: each showing has a state of its own, so answers to an earlier one are refused. */
function LinkedInPage({ onSuccess, onError }: Answers) {
  const [authState] = useState(randomUUID);

  const onLoadStart = (address: string) => {
    const answer = readAnswer(address, authState);
    if (answer) {
      'code' in answer ? onSuccess(answer.code) : onError(answer.error);
    }
  };
  return (
    <View style={styles.page}>
      <WebView url={getAuthorizationUrl(authState)} onLoadStart={onLoadStart} />
    </View>
  );
}

const styles = StyleSheet.create({
  // Clear of the close button.
  page: { flex: 1, marginTop: 20 },
});

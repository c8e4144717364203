import { StyleSheet, View } from 'react-native';
import { HeaderButton } from '../ui/headers/HeaderButton';
import { ProgressView } from '../ui/images/ProgressView';

interface StepHeaderProps {
  /** Without it the step offers no way back. */
  onBack?: () => void;
  /** A request runs. */
  inProgress: boolean;
}

/** The header row of a step towards being signed in. */
export function StepHeader({ onBack, inProgress }: StepHeaderProps) {
  return (
    <>
      {onBack ? <HeaderButton onPress={onBack} /> : <View />}
      {inProgress && <ProgressView style={styles.progress} />}
    </>
  );
}

const styles = StyleSheet.create({ progress: { width: 24, height: 24, marginRight: 24 } });

/*
 * Draws one tab of label types, the team's or the user's own, as rows that can be ticked. The rows
 * come from the screen model, which filters what the label store holds, and taps go back to the
 * model. Hidden types are asked of the store directly: the answer is merged into the store's map,
 * so the list grows without a copy of its own.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useIntl } from 'react-intl';
import { ScrollView, StyleSheet } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { Button } from '../../ui/buttons/Button';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { errorViewTexts } from '../../ui/texts';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { LabelsScreenModel } from './LabelsScreenModel';
import { LabelTypeRow } from './LabelTypeRow';
import { labelsMessages } from './texts';

interface LabelTypeListProps {
  screen: LabelsScreenModel;
  /** Shows the user's own labels instead of the team's. */
  isPrivate?: boolean;
}

export const LabelTypeList = observer(({ screen, isPrivate = false }: LabelTypeListProps) => {
  const { formatMessage } = useIntl();
  // Kept by each list for itself, so showing the hidden types in one tab leaves the button in the
  // other.
  const [hiddenLabelsVisible, setHiddenLabelsVisible] = useState(false);
  // Filtered by `private` alone: an integration's types are not private and so are in the team's
  // list, and hidden types appear as soon as the store holds them.
  const labelTypes = screen.getLabelTypes(isPrivate);

  const showHidden = async () => {
    try {
      // With false the store asks for hidden types; for 'account' it asks for those of
      // integrations too.
      await StoreAwareModel.stores.labelStore.getLabelTypes(isPrivate ? 'user' : 'account', false);
      // Reached only when the load succeeded, as `getLabelTypes` throws its errors again after
      // handling them.
      setHiddenLabelsVisible(true);
    } catch {
      // The button stays for a retry.
    }
  };

  // The store has one load state, so a load started from either tab, even of hidden types, puts
  // the placeholder in both lists.
  if (screen.isLoading) {
    return <ListPlaceholder />;
  }
  // A failed load shows the error text only if there is nothing else to show; types that are
  // already held stay on the screen.
  if (!labelTypes.length) {
    const text = screen.hasFailed ? errorViewTexts.text : labelsMessages.noLabels;
    return <ListPlaceholder text={formatMessage(text)} />;
  }
  return (
    <ScrollView contentContainerStyle={styles.rows}>
      {labelTypes.map((labelType) => (
        <LabelTypeRow
          key={labelType.id}
          labelType={labelType}
          isSelected={screen.isSelected(labelType.id)}
          onPress={() => screen.toggle(labelType.id)}
          onEditPress={() => screen.onEditPress(labelType)}
        />
      ))}
      {!hiddenLabelsVisible && (
        <Button
          title={formatMessage(labelsMessages.showHidden)}
          onPress={showHidden}
          style={styles.showHidden}
          textStyle={styles.showHiddenText}
        />
      )}
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  rows: { paddingVertical: 16 },
  showHidden: { alignSelf: 'flex-start', paddingHorizontal: 16, height: 44 },
  showHiddenText: { ...Typography.Small1, color: Palette.DarkGrey },
});

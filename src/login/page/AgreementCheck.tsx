/*
 * Shows the tick for the agreements beside the links to both texts. Whether it is on lives in the
 * flow's store, so the row redraws when it is changed elsewhere, and a press goes through the flow
 * rather than writing to the store. Both links open the same screen, which tells the texts apart
 * by type 1 or 2.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { t } from '../../core/texts/i18n';
import { AgreementLinks } from '../agreement/AgreementLinks';
import type { LoginFlow } from '../LoginFlow';

/** The acceptance of the agreements, ticked or not. */
export const AgreementCheck = observer(function AgreementCheck({ flow }: { flow: LoginFlow }) {
  const { store, navigation } = flow;
  const isChecked = store.agreeAgreement;
  return (
    <View style={styles.row}>
      <Touchable
        hitSlop={14}
        accessibilityRole="checkbox"
        aria-checked={isChecked}
        accessibilityLabel={t('haveReadAndAgree')}
        onPress={() => flow.handleTick()}
      >
        <Tick isOn={isChecked} />
      </Touchable>
      <AgreementLinks
        style={styles.text}
        lead={t('haveReadAndAgree')}
        onOpen={(isAgreement) =>
          navigation.navigate('ServiceAgreementScreen', { type: isAgreement ? 1 : 2 })
        }
      />
    </View>
  );
});

/**
 * The text takes what the tick leaves of the row, so long sentences wrap beside it.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8, marginTop: 20 },
  text: { flex: 1 },
});

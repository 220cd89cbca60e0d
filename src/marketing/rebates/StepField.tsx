import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { FlashingText } from '../../components/form/FlashingText';
import { NumberInput } from '../../components/form/NumberInput';
import { plainField } from '../../components/form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useRebateRulesStore } from './RebateRulesStoreProvider';
import type { RebateStep } from './rebateRule';

interface Props {
  index: number;
  field: keyof RebateStep;
  title: string;
  unit?: string;
}

/** A number of a step, with what is wrong with it below. */
export const StepField = observer(function StepField({ index, field, title, unit }: Props) {
  const { rebateMoneyStore: store } = useRebateRulesStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  const fault = store.faults[index]?.[field];
  return (
    <View style={styles.row}>
      <View style={styles.line}>
        <Text style={styles.title}>{title}</Text>
        <NumberInput
          style={styles.field}
          accessibilityLabel={title}
          testID={`rebate-${field}`}
          value={String(store.steps[index]?.[field] ?? '')}
          onChangeText={(text) => store.typeStep(index, field, text)}
        />
        <Text style={styles.unit}>{unit ?? stores.commonStore.curMoneyUnit}</Text>
      </View>
      {fault ? (
        <FlashingText flashing style={styles.fault}>
          {t(fault)}
        </FlashingText>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 50,
      justifyContent: 'center',
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    title: { ...text.value, flex: 1 },
    field: {
      ...text.value,
      ...plainField,
      width: 100,
      height: 44,
      textAlign: 'right',
      fontWeight: '600',
    },
    unit: { ...text.value, minWidth: 18 },
    fault: { ...text.caption, paddingBottom: 6, textAlign: 'right', color: colors.qk_redColor },
  });
}

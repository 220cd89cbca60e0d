import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { plainField } from '../../../components/form/plainField';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/i18n';
import { moneyText } from '../../../core/moneyText';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { numberEntry } from '../../../platform/numberEntry';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { deductScore } from './deductScore';
import { getMoneyOrScoreValue } from './getMoneyOrScoreValue';
import { onScoreRedeemValueCheck } from './onScoreRedeemValueCheck';

interface Params {
  store: SaleEditorStore;
  onDeductionChange?: () => void;
}

/** Asks how many points pay, in points or in the money that they are worth. */
export function ScoreRedeemModalScreen({ navigation, route }: ScreenProps<Params>) {
  const { store, onDeductionChange } = route.params;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { scorePayment } = store;
  const { perScore, perMoney } = scorePayment.getPerRuleDeductionNum();
  const most = scorePayment.optimalDeductionRule;
  const [score, setScore] = useState(String(scorePayment.scoreDeductionScore));
  const [money, setMoney] = useState(String(scorePayment.scoreDeductionMoney));
  const [error, setError] = useState('');

  function typeScore(text: string) {
    const { value, errMsg } = onScoreRedeemValueCheck(text, most.score, perScore, 'score');
    setScore(text === '' ? '' : value);
    setMoney(getMoneyOrScoreValue({ newScore: value }, perMoney, perScore));
    setError(errMsg ?? '');
  }

  function typeMoney(text: string) {
    const { value, errMsg } = onScoreRedeemValueCheck(text, most.money, perMoney, 'money');
    setMoney(text === '' ? '' : value);
    setScore(getMoneyOrScoreValue({ newMoney: value }, perMoney, perScore));
    setError(errMsg ?? '');
  }

  function confirm() {
    const checked = onScoreRedeemValueCheck(score || '0', most.score, perScore, 'score', true);
    if (!checked.status) {
      setScore(checked.value);
      setError(checked.errMsg ?? '');
      return;
    }
    // Points that don't fill a step would be lost for nothing.
    const paid = getMoneyOrScoreValue({ newScore: checked.value }, perMoney, perScore);
    const spent = getMoneyOrScoreValue({ newMoney: paid }, perMoney, perScore);
    deductScore(store, { money: Number(paid), score: Number(spent) });
    navigation.goBack();
    onDeductionChange?.();
  }

  const fields = [
    { label: t('score'), most: String(most.score), value: score, change: typeScore },
    {
      label: t('deductedMoney'),
      most: moneyText(most.money),
      value: money,
      change: typeMoney,
    },
  ];

  return (
    <KeyboardAwareScrollView
      style={styles.backdrop}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps="handled"
    >
      <View style={styles.card} role="dialog">
        <Text style={styles.title} numberOfLines={1}>
          {t('scoreDeduction')}
        </Text>
        <Touchable
          style={styles.close}
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          onPress={() => navigation.goBack()}
        >
          <IconFont name="ic_close" size={16} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
        {fields.map((field) => (
          <View key={field.label} style={styles.item}>
            <View style={styles.itemTitle}>
              <Text style={styles.label}>{field.label}</Text>
              <Text style={styles.most}>{t('atMost', { n: field.most })}</Text>
            </View>
            <TextInput
              style={styles.input}
              accessibilityLabel={field.label}
              value={field.value}
              keyboardType="number-pad"
              {...numberEntry()}
              selectionColor={colors.qk_primaryColor}
              onChangeText={field.change}
            />
          </View>
        ))}
        <Text style={styles.error}>{error}</Text>
        <ConfirmButton style={styles.confirm} text={t('confirm')} onPress={confirm} />
      </View>
    </KeyboardAwareScrollView>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    backdrop: { flex: 1, backgroundColor: '#00000080' },
    content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 20 },
    card: {
      width: '100%',
      maxWidth: 360,
      padding: 20,
      borderRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, maxWidth: '85%', alignSelf: 'center' },
    close: { position: 'absolute', top: 16, right: 16 },
    item: { marginTop: 18 },
    itemTitle: { flexDirection: 'row', justifyContent: 'space-between', marginBottom: 8 },
    label: text.body,
    most: { ...text.body, color: colors.qk_redColor },
    input: {
      ...plainField,
      height: 48,
      paddingHorizontal: 12,
      borderRadius: 8,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
      fontSize: ScreenScale.fontSize(20),
      color: colors.qk_primaryInfoColor,
    },
    error: { ...text.note, minHeight: 20, marginVertical: 10, color: colors.qk_redColor },
    confirm: { width: '85%', alignSelf: 'center' },
  });
}

import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { AmountField } from '../../../components/form/AmountField';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { EraseMode, type EraseModeName, eraseMoney, isTyped } from '../../sale/eraseMoney';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { ToolCard } from './ToolCard';

interface Props {
  page: BillPayingScreenStore;
  onClose: () => void;
}

const modes = Object.keys(EraseMode) as EraseModeName[];

/** Lets go of the end of an amount, so that nobody has to look for coins. */
export function EraseMoneyView({ page, onClose }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bill } = page;
  const { askedMoney: due } = bill;
  const [typed, setTyped] = useState<{ mode: EraseModeName; amount: number }>();
  const [error, setError] = useState('');

  function erase(mode: EraseModeName, amount?: number) {
    const refusal = page.eraseMoney(mode, amount);
    setError(refusal ?? '');
    if (!refusal) onClose();
  }

  return (
    <ToolCard title={t('eraseMoney')} subtitle={moneyText(due)} onClose={onClose}>
      {/* What comes back to the customer isn't rounded in the shop's favour. */}
      {(bill.isReturn ? (['noErase'] as const) : modes).map((mode) =>
        isTyped(mode) ? (
          <View key={mode} style={styles.row}>
            <Text style={styles.title}>{t(mode)}</Text>
            <AmountField
              title={t(mode)}
              style={styles.field}
              value={typed?.mode === mode ? typed.amount : 0}
              placeholder="0"
              onChange={(amount) => setTyped({ mode, amount })}
            />
          </View>
        ) : (
          <TouchableOpacity
            key={mode}
            style={styles.row}
            accessibilityRole="button"
            onPress={() => erase(mode)}
          >
            <Text style={styles.title}>{t(mode)}</Text>
            <Text style={styles.money}>{moneyText(eraseMoney(mode, due))}</Text>
          </TouchableOpacity>
        ),
      )}
      <Text style={styles.error}>{error}</Text>
      <ConfirmButton
        text={t('confirm')}
        disabled={!typed}
        onPress={() => typed && erase(typed.mode, typed.amount)}
      />
    </ToolCard>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: 56,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    title: text.value,
    money: text.body,
    field: {
      width: 120,
      height: 44,
      paddingHorizontal: 10,
      borderWidth: 1,
      borderRadius: 6,
      borderColor: colors.qk_primaryBorderColor,
    },
    error: { ...text.note, minHeight: 20, marginVertical: 6, color: colors.qk_redColor },
  });
}

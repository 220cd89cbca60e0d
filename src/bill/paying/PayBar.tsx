import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { minus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { BillPayingScreenStore } from './BillPayingScreenStore';

interface Props {
  page: BillPayingScreenStore;
}

/** A bill that may be saved already must stay as it was sent. */
export const Locked = observer(function Locked(props: Props & { children: ReactNode }) {
  const isLocked = props.page.stage === 'unclear';
  const style = isLocked && ({ opacity: 0.5, pointerEvents: 'none' } as const);
  return <View style={style}>{props.children}</View>;
});

/** What a press does, and with how much money. */
function titleOf({ bill, payingStore, handedOver: taken, needsColleague }: BillPayingScreenStore) {
  const { changes } = bill.accounts;
  if (needsColleague) return t('businessPromptBackToEdit');
  const { openRest } = payingStore;
  const owe = minus(payingStore.openOfBill, openRest);
  if (!taken && owe > 0) return payingStore.laterButton(moneyText(owe));
  if (!taken) return t('save');
  if (taken > 0) {
    const title = `${payingStore.confirmButtonTitle} ${moneyText(taken)}`;
    return payingStore.owe > openRest ? `${title} · ${payingStore.openText}` : title;
  }
  return payingStore.backButton(
    -taken,
    changes.filter(({ value }) => value < 0),
  );
}

/** The button that pays, with the amount that it takes. */
export const PayBar = observer(function PayBar({ page, onPay }: Props & { onPay: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { bill, stage, needsColleague, restToWipe, besideTyped, payingStore } = page;
  const isUnclear = stage === 'unclear';
  const { unplaced, fromPurse } = bill.accounts;
  const beside = besideTyped?.money ?? 0;
  const owed = minus(payingStore.owe, payingStore.openRest);
  const [name, money] = owed > 0 || !besideTyped ? [t('owe'), owed] : [besideTyped.name, beside];
  const answers = [
    { letsRestOff: true, text: `${t('letOff')} ${moneyText(restToWipe)}` },
    { letsRestOff: false, text: `${name} ${moneyText(money)}` },
  ];

  return (
    <View style={[styles.bar, { paddingBottom: bottom + 10 }]}>
      {isUnclear ? <Text style={styles.note}>{t('saveUnclearMessage')}</Text> : null}
      {needsColleague ? <Text style={styles.note}>{t('lessNeedsColleague')}</Text> : null}
      {unplaced ? (
        <Text style={styles.note}>{t('moneyToPlace', { money: moneyText(unplaced) })}</Text>
      ) : null}
      {restToWipe ? (
        <Text style={styles.taken}>
          {t('receivedShort')} {moneyText(minus(page.handedOver, beside))} · {t('stillToPay')}{' '}
          {moneyText(Math.max(payingStore.owe, restToWipe))}
        </Text>
      ) : null}
      {/* Where it pays all that is open, the answer says so. */}
      {fromPurse && !isUnclear && (owed > 0 || !restToWipe) ? (
        <Text style={styles.note}>{t('restFromBalance', { money: moneyText(fromPurse) })}</Text>
      ) : null}
      <NewbieTaskWrapper
        taskStepKey={bill.isReturn ? 'createPurBackBillPay' : 'createSalesBillPay'}
        isAbove
        autoDone={false}
      >
        {restToWipe ? (
          <View style={styles.answers}>
            {answers.map(({ letsRestOff, text }) => (
              <ConfirmButton
                key={String(letsRestOff)}
                style={[styles.confirm, styles.answer]}
                isOutlined
                text={text}
                onPressIn={() => page.beginPress()}
                onPress={() => {
                  page.letsRestOff = letsRestOff;
                  onPay();
                }}
              />
            ))}
          </View>
        ) : (
          <ConfirmButton
            style={styles.confirm}
            isOutlined={needsColleague}
            text={isUnclear ? t('confirmAgain') : titleOf(page)}
            onPressIn={() => page.beginPress()}
            onPress={onPay}
          />
        )}
      </NewbieTaskWrapper>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      gap: 10,
      paddingTop: 10,
      paddingHorizontal: 16,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    note: { ...text.note, color: colors.qk_redColor },
    taken: { ...text.name, textAlign: 'center' },
    answers: { flexDirection: 'row', gap: 24 },
    answer: { flex: 1 },
    confirm: { height: 52, borderRadius: 26 },
  });
}

import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { minus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { FittingText } from '../../platform/FittingText';
import type { BillPayingScreenStore } from './BillPayingScreenStore';
import { leftByTyped } from './leftByTyped';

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

interface AnswersProps extends Props {
  onPay: (letsRestOff: boolean) => void;
}

/** A typed amount leaves something open: the press that pays says whether that is let off, or how it comes. */
const Answers = observer(function Answers({ page, onPay }: AnswersProps) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const {
    qk_primaryInfoColor: ink,
    qk_secondaryBackgroundColor: paper,
    qk_redColor,
  } = theme.colors;
  const { restToWipe, besideTyped, payingStore } = page;
  const owed = minus(payingStore.owe, payingStore.openRest);
  const isOwed = owed > 0 || !besideTyped;
  const otherwise = isOwed ? { name: t('owe'), money: owed } : besideTyped;
  // Beside her own money the rest is mostly paid: nobody lets it off by pressing where he always does.
  const filled = { color: paper, fill: ink };
  const outlined = { color: isOwed ? qk_redColor : ink, fill: paper };
  const answers = [
    { letsRestOff: true, name: t('letOff'), money: restToWipe, ...(isOwed ? filled : outlined) },
    { letsRestOff: false, ...otherwise, ...(isOwed ? outlined : filled) },
  ];
  return (
    <View style={styles.answers}>
      {answers.map(({ letsRestOff, name, money, color, fill }) => (
        <SecondaryButton
          key={String(letsRestOff)}
          style={[
            styles.answer,
            { backgroundColor: fill, borderColor: fill === paper ? color : fill },
          ]}
          accessibilityLabel={`${name} ${moneyText(money)}`}
          onPressIn={() => page.beginPress()}
          onPress={() => onPay(letsRestOff)}
        >
          <FittingText style={[styles.answerName, { color }]} numberOfLines={2}>
            {name}
          </FittingText>
          <FittingText style={[styles.answerMoney, { color }]}>{moneyText(money)}</FittingText>
        </SecondaryButton>
      ))}
    </View>
  );
});

/** The button that pays, with the amount that it takes. */
export const PayBar = observer(function PayBar({ page, onPay }: AnswersProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { bill, stage, needsColleague, restToWipe, besideTyped, payingStore } = page;
  const isUnclear = stage === 'unclear';
  const { unplaced, fromPurse } = bill.accounts;
  const isOpen = payingStore.owe > payingStore.openRest;

  return (
    <View style={[styles.bar, { paddingBottom: bottom + 10 }]}>
      {isUnclear ? <Text style={styles.note}>{t('saveUnclearMessage')}</Text> : null}
      {needsColleague ? <Text style={styles.note}>{t('lessNeedsColleague')}</Text> : null}
      {unplaced ? (
        <Text style={styles.note}>{t('moneyToPlace', { money: moneyText(unplaced) })}</Text>
      ) : null}
      {restToWipe ? (
        <Text style={styles.taken}>
          {t('receivedShort')} {moneyText(minus(page.handedOver, besideTyped?.money ?? 0))} ·{' '}
          {t('stillToPay')} {moneyText(leftByTyped(page))}
        </Text>
      ) : null}
      {/* Where it pays all that is open, the answer says so. */}
      {fromPurse && !isUnclear && (isOpen || !restToWipe) ? (
        <Text style={styles.note}>{t('restFromBalance', { money: moneyText(fromPurse) })}</Text>
      ) : null}
      <NewbieTaskWrapper
        taskStepKey={bill.isReturn ? 'createPurBackBillPay' : 'createSalesBillPay'}
        isAbove
        autoDone={false}
      >
        {restToWipe ? (
          <Answers page={page} onPay={onPay} />
        ) : (
          <ConfirmButton
            style={styles.confirm}
            isOutlined={needsColleague}
            text={isUnclear ? t('confirmAgain') : titleOf(page)}
            onPressIn={() => page.beginPress()}
            onPress={() => onPay(false)}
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
    confirm: { height: 52, borderRadius: 26 },
    answers: { flexDirection: 'row', gap: 24 },
    answer: {
      flex: 1,
      height: 'auto',
      minHeight: 62,
      paddingVertical: 6,
      flexDirection: 'column',
      gap: 0,
      borderRadius: 31,
      borderWidth: 2,
    },
    answerName: { ...text.amount, fontSize: ScreenScale.fontSize(19), textAlign: 'center' },
    answerMoney: text.value,
  });
}

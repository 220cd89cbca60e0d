/*
 * Draws the form for coupons that are given once a sale or recharge reaches an amount, with one
 * block per level. A LevelCouponsStore made at mount holds what is entered, and the observer draws
 * anew whenever it changes. Amounts come back from a dialog and coupons from the swipe rows or
 * another screen, and both are written to the store under the key of their level. Loading, saving,
 * starting and stopping are left to CouponRulePage, which gets the same store. Until a plan was
 * read that this shop may change, the controls for editing levels stay away.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { Touchable } from '../../../components/form/Touchable';
import { openHelpDoc } from '../../../components/guide/openHelpDoc';
import { PromptInputDialog } from '../../../components/popup/PromptInputDialog';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { hasMakerPages } from '../../../core/market/hasMakerPages';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { spaced } from '../../../core/texts/punctuation';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { ApplicableShop } from './ApplicableShop';
import { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import type { PlannedCoupon } from './CouponPlan';
import { CouponRulePage } from './CouponRulePage';
import { PlannedCouponRows } from './CouponSwipeItem';
import { type CouponLevel, LevelCouponsStore } from './LevelCouponsStore';

/**
 * Compared strictly, so a couponsType of "3" as text would open the form for recharges, as would
 * leaving it out.
 */
const FOR_SALES = 3;
/**
 * Counted in characters with the decimal point among them, so 123456.78 just fits.
 */
const LONGEST_AMOUNT = 9;

interface Params {
  /** 3 for sales, otherwise for recharges. */
  couponsType?: number;
  title?: string;
  store?: ConsumerToSendCouponsStore;
}

/** Coupons by the amount that a sale or recharge reaches. */
export const ConsumerToSendCoupons = observer(function ConsumerToSendCoupons(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  // A route without params still works: the page is then for recharges, makes its own store of
  // plans and takes the default title.
  const params: Params = route.params ?? {};
  const styles = withPropsStyles(useTheme(), getStyles);
  // The initializer runs once, so the levels being edited survive each new drawing, and params
  // that change later don't replace them. A store handed over in the params is shared with the
  // caller: after a save or a toggle its states are fetched again, and the caller's tags can
  // follow.
  const [store] = useState(
    () =>
      new LevelCouponsStore(
        params.couponsType === FOR_SALES,
        params.store ?? new ConsumerToSendCouponsStore(),
      ),
  );
  // Both come from the plan that is open. Opening one clears them first, so while it loads, or
  // after loading failed, editable is false and nothing can be entered that the answer would
  // overwrite.
  const { applicableEditable: editable, applicableAll } = store.plans;
  const { isForSales, thresholdTitle, ruleList } = store;

  // The level is the one that was drawn when the dialog opened. Its key, not its position, leads
  // the answer back, because positions shift when a level is removed.
  const askThreshold = ({ key, treshold }: CouponLevel) =>
    PromptInputDialog.show({
      title: thresholdTitle,
      hint: spaced(t('pleaseInput'), thresholdTitle),
      defaultText: treshold,
      keyboardType: 'numeric',
      allowNegative: false,
      maxLength: LONGEST_AMOUNT,
      // An unchanged amount passes without a check, so a level that is empty or out of order can
      // be looked at and confirmed as it was. If removing a level leaves 100 and then 50, the
      // dialog accepts 50 again, and findFault still refuses it when saving.
      findFault: (text) => (text === treshold ? undefined : store.thresholdFault(key, text)),
      onConfirm(text) {
        // "5." is a number, but nobody would write it so.
        if (text !== treshold) store.setThreshold(key, text.replace(/\.$/, ''));
      },
    });

  // Hands over the coupons chosen so far and gets a whole list back, which takes the place of the
  // level's own instead of being added to it.
  const choose = ({ key, coupons }: CouponLevel) =>
    navigation.navigate('SendCoupsScreen', {
      selectCoupons: coupons,
      bizTypeNe: 1,
      // The key was taken before leaving, so the choice reaches its level whatever position that
      // has by then.
      onSelect: (chosen: PlannedCoupon[]) => store.setCoupons(key, chosen),
    });

  // Levels are numbered by position but identified by key: when the first of three goes, the
  // second is shown as number 1 and keeps its key. An empty amount is passed on as it is, without
  // the wording or the currency unit, which leaves room for the placeholder. The choice of shops
  // belongs to sales alone. The explanation is shown even where there are no help pages; then the
  // row can't be pressed and the link text is left out.
  return (
    <CouponRulePage {...props} store={store} title={params.title ?? t('rechargeSendRule')}>
      {isForSales ? (
        <ApplicableShop
          editable={editable}
          applicableAll={applicableAll}
          onChange={(isForAll) => store.chooseShops(isForAll)}
        />
      ) : null}
      <Touchable
        style={styles.help}
        accessibilityRole="link"
        disabled={!hasMakerPages()}
        onPress={() => openHelpDoc('couponLevels')}
      >
        <Text style={styles.explained}>
          {t(isForSales ? 'saleLevelsNote' : 'rechargeLevelsNote')}
        </Text>
        {hasMakerPages() && <Text style={styles.more}>{t('viewMoreHelp')}</Text>}
      </Touchable>
      {ruleList.map((level, index) => (
        <View key={level.key} style={styles.level}>
          <View style={styles.head}>
            <Text style={styles.name}>{`${t('rule')} ${index + 1}`}</Text>
            {editable ? (
              <Touchable
                hitSlop={10}
                accessibilityRole="button"
                onPress={() => store.removeLevel(level.key)}
              >
                <Text style={styles.remove}>{t('delete')}</Text>
              </Touchable>
            ) : null}
          </View>
          <FormEditorCell
            title={thresholdTitle}
            value={level.treshold && t('fromAmount', { amount: level.treshold })}
            valSubfix={level.treshold ? stores.commonStore.curMoneyUnit : undefined}
            placeholder={t('pleaseInput')}
            readOnly={!editable}
            onPress={editable ? () => askThreshold(level) : undefined}
            showSeparator
          />
          <PlannedCouponRows
            coupons={level.coupons}
            editable={editable}
            onChange={(coupons) => store.setCoupons(level.key, coupons)}
          />
          {editable ? (
            <DebouncedTouchable
              style={styles.choose}
              accessibilityRole="button"
              onPress={() => choose(level)}
            >
              <Text style={styles.link}>{t('selCoupons')}</Text>
            </DebouncedTouchable>
          ) : null}
        </View>
      ))}
      {editable && store.canAddMore ? (
        <DebouncedTouchable
          style={styles.add}
          accessibilityRole="button"
          onPress={() => store.addLevel()}
        >
          <Text style={styles.link}>{t(ruleList.length ? 'addNextRule' : 'addNewRule')}</Text>
        </DebouncedTouchable>
      ) : null}
      <Text style={styles.note}>{t('levelsNote')}</Text>
    </CouponRulePage>
  );
});

/**
 * In the help row the explanation takes the width that is left and wraps, so the link beside it
 * keeps its place at the end.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    note: { ...text.note, paddingHorizontal: 20, paddingVertical: 10 },
    help: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 20,
      paddingVertical: 10,
    },
    explained: { ...text.note, flex: 1 },
    more: { ...text.note, color: colors.qk_primaryColor },
    level: { marginBottom: 10 },
    head: {
      height: 40,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 20,
    },
    name: text.heading,
    remove: { ...text.body, color: colors.qk_redColor },
    choose: {
      height: 48,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    add: { height: 48, alignItems: 'center', justifyContent: 'center' },
    link: text.link,
  });
}

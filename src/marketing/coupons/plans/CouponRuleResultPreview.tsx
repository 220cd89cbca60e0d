/*
 * Asks the server what a rule would give with the values in the form, and shows the answer as
 * cards in a modal. The request runs under a loading popup before anything opens, so an error or
 * an empty answer ends in a message and no panel appears. The rows are handed to the panel once
 * and stay as they are until it closes.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CloseIcon } from '../../../components/form/CloseIcon';
import { Touchable } from '../../../components/form/Touchable';
import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { writtenDays } from '../../../core/texts/writtenDay';
import { navigationRef } from '../../../navigation/navigationRef';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { FittingText } from '../../../platform/FittingText';
import { CouponPlanApi } from '../CouponPlanApi';
import { couponLimit, couponWorth } from '../couponTerms';
import type { CouponGrant } from './CouponPlan';

/**
 * The values are constants so that the type of the options can be derived from them; a kind added
 * here is accepted by show at once, but gets the birthday treatment until show tells it apart.
 */
export const PreViewType = { NEW_USER: 'newUser', BIRTH: 'birth' } as const;

interface Options {
  type?: (typeof PreViewType)[keyof typeof PreViewType];
  /** The rule as it would be saved. */
  formData: object;
}

/** Shows what a rule would give before it is saved. */
export const CouponRuleResultPreview = {
  // Resolves once the modal or a message was asked for, not when the user closes it. Without a
  // type the rule is simulated as one for birthdays.
  async show({ type, formData }: Options) {
    const isForNew = type === PreViewType.NEW_USER;
    // The method is taken off CouponPlanApi and called on its own, so neither of the two may
    // depend on this.
    const simulate = isForNew ? CouponPlanApi.simulateWelcome : CouponPlanApi.simulateBirthday;
    let rows: CouponGrant[];
    try {
      // An answer without data or without rows counts as an empty list and leads to the alert
      // below.
      rows = (await withLoading(() => simulate(formData))).data?.rows ?? [];
    } catch (error) {
      // Leaving here keeps a failed request from being reported a second time as a rule that gives
      // nothing.
      return showError(error);
    }
    if (!rows.length) return AppAlert.alert(t('noCouponsToDisplay'));
    // Goes through the global reference because show is a plain function, called outside any
    // component, and has no navigation of its own.
    navigationRef.navigate('ModalScreen', {
      clickMaskDisable: false,
      // The modal passes in its own navigation, so closing goes back from the modal and returns to
      // the form with its entries.
      renderContent: (navigation: ScreenProps['navigation']) => (
        <Preview
          rows={rows}
          tip={t(isForNew ? 'newUserPreviewTip' : 'birthdayPreviewTip')}
          onClose={() => navigation.goBack()}
        />
      ),
    });
  },
};

interface Props {
  rows: CouponGrant[];
  tip: string;
  onClose: () => void;
}

/**
 * Just draws what it is given. The heading stays in the middle of the bar because the close button
 * is positioned absolutely and takes no room beside it.
 */
function Preview({ rows, tip, onClose }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The panel reaches the lower edge of the screen, so the inset keeps the last card clear of the
  // system's area there.
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.panel, { paddingBottom: bottom }]}>
      <View style={styles.bar}>
        <Text style={styles.heading}>{t('effectPreview')}</Text>
        <Touchable
          style={styles.close}
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          onPress={onClose}
        >
          <CloseIcon />
        </Touchable>
      </View>
      <Text style={styles.tip}>{tip}</Text>
      <ScrollView contentContainerStyle={styles.cards}>
        {rows.map((grant, index) => (
          // Nothing else tells two of them apart, and they don't change.
          // biome-ignore lint/suspicious/noArrayIndexKey: see above
          <View key={index} style={styles.card}>
            <View style={styles.texts}>
              <Text style={styles.name}>{grant.caption}</Text>
              <Text style={styles.detail}>{couponLimit(grant)}</Text>
              <Text style={styles.detail}>{writtenDays(grant.beginDate, grant.endDate)}</Text>
            </View>
            <FittingText style={styles.worth}>{couponWorth(grant)}</FittingText>
            <Text style={styles.count}>{`× ${grant.num}`}</Text>
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * The worth has a fixed width of 90, so the texts of all cards end at the same line however long
 * the figure is. The count sits in the upper right corner outside the row's layout, and the card's
 * hidden overflow cuts it to the rounded edge. Appending 1A to its colour gives about 10 % opacity
 * (26 of 255), which works as long as the theme writes that colour with six hex digits.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    panel: {
      height: '75%',
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    bar: {
      height: 52,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    heading: text.heading,
    close: { position: 'absolute', right: 16 },
    tip: {
      ...text.caption,
      paddingHorizontal: 16,
      paddingVertical: 8,
      color: colors.qk_secondaryInfoColor,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    cards: { gap: 10, padding: 10 },
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 16,
      borderRadius: 10,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 6 },
    name: text.heading,
    detail: text.caption,
    worth: { ...text.figure, width: 90, textAlign: 'center', color: colors.qk_primaryColor },
    count: {
      ...text.caption,
      position: 'absolute',
      top: 0,
      right: 0,
      paddingHorizontal: 10,
      paddingVertical: 3,
      borderBottomLeftRadius: 10,
      color: colors.qk_orangeTagColor,
      backgroundColor: `${colors.qk_orangeTagColor}1A`,
    },
  });
}

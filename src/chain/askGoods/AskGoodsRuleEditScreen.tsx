/*
 * Shows a card on a dimmed background where the shop chooses for how many days proposals should
 * stock up. The rule is read first and handed to a `SharedSetting` as the starting point, and the
 * choice stays in the screen's state until it is confirmed. Confirming saves through that setting,
 * closes the screen and then calls `onSaved`; cancelling just goes back.
 */
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { useReading } from '../../components/list/useReading';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { replenishmentApi } from './replenishmentApi';

/**
 * The choices offered; the rule read from the server may hold another number, which is shown as it
 * is.
 */
const PLAN_DAYS = [3, 7, 15];

interface AskRule {
  planDays: number;
}

/**
 * Picks out `planDays` alone, so that other fields of the answer don't become part of the setting.
 */
async function readRule(): Promise<AskRule> {
  const { planDays } = (await replenishmentApi.rule()).data;
  return { planDays };
}

const daysText = (count: number) => t('daysCount', { count });

/** For how many days the shop wants to stock up. */
export function AskGoodsRuleEditScreen({
  navigation,
  route,
}: ScreenProps<{ onSaved: () => unknown }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [days, setDays] = useState<number>();
  // The initialiser function makes one setting for the life of the screen; a new one on each
  // render would lose what `opened` told it.
  const [setting] = useState(
    () =>
      new SharedSetting<AskRule>({
        readAnew: readRule,
        send: (jsonParam) => replenishmentApi.saveRule({ jsonParam }),
        textOf: (_field, { planDays }) => ({ name: t('askPlanDays'), value: daysText(planDays) }),
      }),
  );

  const { unread } = useReading(async () => {
    const rule = await readRule();
    // The setting needs this starting point before anything is saved.
    setting.opened(rule);
    // A choice already made wins over the number read: if the user picked 15 and a later reading
    // brings 7, it stays 15.
    setDays((now) => now ?? rule.planDays);
  });

  // The options are made from `PLAN_DAYS` in the same order, so the index fits both: index 1 shows
  // and sets 7 days. Nothing is sent yet.
  const choose = () =>
    ActionSheet.showActionSheetWithOptions(
      { title: t('askPlanDays'), options: PLAN_DAYS.map(daysText) },
      (index) => setDays(PLAN_DAYS[index]),
    );

  // The screen closes only after the save has succeeded. On an error it stays open with the choice
  // intact, so the user can try again.
  async function save() {
    try {
      // `days` is undefined until the rule has been read or a choice made; the confirm button is
      // disabled for that time, and the check here also satisfies the type.
      await withLoading(async () => days && setting.save({ planDays: days }));
      navigation.goBack();
      route.params.onSaved();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={styles.screen}>
      <View style={styles.card}>
        <Text role="heading" style={styles.title}>
          {t('proposalRule')}
        </Text>
        {unread ?? (
          <FormEditorBaseCell1
            title={t('askPlanDays')}
            value={days && daysText(days)}
            onPress={choose}
          />
        )}
        <Text style={styles.tip}>{t('askPlanDaysTip')}</Text>
        <View style={styles.buttons}>
          <TouchableOpacity
            style={styles.button}
            accessibilityRole="button"
            onPress={() => navigation.goBack()}
          >
            <Text style={styles.cancel}>{t('cancel')}</Text>
          </TouchableOpacity>
          <TouchableOpacity
            style={[styles.button, styles.right]}
            accessibilityRole="button"
            disabled={!days}
            onPress={save}
          >
            <Text style={styles.confirm}>{t('confirm')}</Text>
          </TouchableOpacity>
        </View>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // One separator colour for both the line above the buttons and the one between them.
  const rule = { borderColor: colors.qk_primarySeparatorColor };
  return StyleSheet.create({
    screen: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      padding: 24,
      backgroundColor: 'rgba(0,0,0,0.5)',
    },
    card: {
      width: '100%',
      maxWidth: 360,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.title, paddingVertical: 18, textAlign: 'center' },
    tip: { ...text.note, paddingHorizontal: 16, paddingVertical: 14 },
    buttons: { ...rule, flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth },
    button: { flex: 1, height: 50, alignItems: 'center', justifyContent: 'center' },
    right: { ...rule, borderLeftWidth: StyleSheet.hairlineWidth },
    cancel: { ...text.label, color: colors.qk_secondaryInfoColor },
    confirm: { ...text.label, color: colors.qk_primaryColor },
  });
}

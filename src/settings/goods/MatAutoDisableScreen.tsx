import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { MatAutoDisableStore } from './MatAutoDisableStore';

const RULES: {
  field: 'bySaleDaysCount' | 'byStorageDiffDaysCount';
  title: TextKey;
  tip: TextKey;
}[] = [
  { field: 'bySaleDaysCount', title: 'byDaysOfLoading', tip: 'daysLoadingAutoStopTip' },
  { field: 'byStorageDiffDaysCount', title: 'byNoStockChange', tip: 'stopByNoStockChangeTip' },
];

export const MatAutoDisableScreen = observer(function MatAutoDisableScreen({
  navigation,
  route,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new MatAutoDisableStore());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  const askDays = ({ field, title }: (typeof RULES)[number]) =>
    PromptInputDialog.show({
      title: t(title),
      subTitle: String(store[field]),
      hint: t('inputDays'),
      keyboardType: 'numeric',
      findFault: (text) => (!text || NumberUtl.isNumber(text) ? undefined : t('inputNumberType')),
      onConfirm: (text) => store.setDays(field, text),
    });

  return (
    <SettingPage
      title={t('dressCodeAutoStop')}
      source={store}
      onSave={() => saveSetting(store.save)}
      onBack={leave}
    >
      {() => (
        <>
          <FormSwitchCell
            title={t('openDressCodeAutoStop')}
            value={store.enable}
            onValueChange={store.setEnabled}
          />
          {store.enable
            ? RULES.map((rule) => (
                <DebouncedTouchable
                  key={rule.field}
                  role="button"
                  style={styles.rule}
                  onPress={() => askDays(rule)}
                >
                  <Text style={styles.title}>{t(rule.title)}</Text>
                  <Text style={styles.tip}>{t(rule.tip)}</Text>
                  <Text style={styles.days}>{`${t('setDays')} ${store[rule.field]}`}</Text>
                </DebouncedTouchable>
              ))
            : null}
        </>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    rule: {
      marginTop: 10,
      paddingHorizontal: 16,
      paddingVertical: 14,
      gap: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.value,
    tip: text.note,
    days: { ...text.body, fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}

import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { AppState, StyleSheet, Text, View } from 'react-native';
import { endEditing } from '../../components/form/endEditing';
import { NumberField } from '../../components/form/NumberField';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { keyboard } from '../../platform/keyboard';
import { SettingPage } from '../../settings/SettingPage';
import { ReplenishmentSpuRuleView } from './ReplenishmentSpuRuleView';
import { SmartTagSettingStore } from './SmartTagSettingStore';

/** When goods are hot, popular or unsalable, and how much of them to order. */
export const SmartTagSettingScreen = observer(function SmartTagSettingScreen({
  navigation,
  route,
}: ScreenProps<{ onSaved?: () => void } | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SmartTagSettingStore());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  const maySetRule = PermissionSvc.hasPermission(Features.funcSetting.setting);
  const maySetDays = PermissionSvc.hasPermission(Features.goods.statisticalStock);

  // With the back key the keyboard closes, but the field keeps the focus.
  useEffect(
    () =>
      keyboard.subscribe((isOpen) => {
        if (!isOpen && AppState.currentState === 'active') endEditing();
      }),
    [],
  );

  async function save() {
    await endEditing();
    try {
      await withLoading(() => store.save());
      Toast.success(t('setSuccess'));
      route.params?.onSaved?.();
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  function rows() {
    const { hotRate, popularRate } = store.rule;
    const field = (key: 'hotRate' | 'popularRate', title: TextKey) => (
      <NumberField
        title={t(title)}
        style={styles.field}
        value={store.rule[key]}
        editable={maySetRule}
        onlyInteger
        onChange={(value) => store.change({ [key]: value })}
      />
    );
    return (
      <>
        <Text style={styles.tip}>{t('smartTagTip')}</Text>
        <Row title={t('hotStyle')}>
          <Text style={styles.text}>{t('salesRankingIn')} </Text>
          {field('hotRate', 'hotStyle')}
          <Text style={styles.text}>%</Text>
        </Row>
        <Row title={t('popularStyle')}>
          <Text style={styles.text}>
            {t('salesRankingIn')}
            <Text style={styles.bold}> {hotRate}% ~ </Text>
          </Text>
          {field('popularRate', 'popularStyle')}
          <Text style={styles.text}>%</Text>
        </Row>
        <Row title={t('normalStyle')}>
          <Text style={styles.text}>{t('regularRuleLabel', { from: popularRate })}</Text>
        </Row>
        <Row title={t('unsalableStyle')}>
          <Text style={styles.text}>{t('notSoldFor')} </Text>
          <NumberField
            title={t('unsalableStyle')}
            style={styles.field}
            value={store.unsalableWarningDays}
            editable={maySetDays}
            onlyInteger
            onChange={(days) => store.changeDays(days)}
          />
          <Text style={styles.text}>{t('dayUnit')}</Text>
        </Row>
        <Text style={styles.tip}>{t('suggestedPurchaseNum')}</Text>
        <ReplenishmentSpuRuleView
          rule={store.rule}
          canEdit={maySetRule}
          onChange={(part) => store.change(part)}
        />
      </>
    );
  }

  return (
    <SettingPage title={t('smartTagSettings')} source={store} onSave={save} onBack={leave}>
      {rows}
    </SettingPage>
  );
});

function Row({ title, children }: { title: string; children: ReactNode }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.name}>{title}</Text>
      <View style={styles.content}>{children}</View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tip: { ...text.note, paddingHorizontal: 16, paddingVertical: 10 },
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: text.value,
    content: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
    text: text.body,
    bold: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    field: { width: 65 },
  });
}

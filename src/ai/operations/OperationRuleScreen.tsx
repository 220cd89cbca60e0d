/*
 * Lets the shop set the days behind its suggestions. The replenishment part has a view of its own,
 * the other days come from a table, and each edit goes straight to store.change(), which checks
 * it. Nothing reaches the server before save(), and leaving asks the store whether there are
 * changes.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { endEditing } from '../../components/form/endEditing';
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
import { SettingPage } from '../../settings/SettingPage';
import { ReplenishmentSpuRuleView } from '../../statistics/tags/ReplenishmentSpuRuleView';
import { ReplenishmentType } from '../../statistics/tags/smartTagRule';
import { FormInputCell } from './FormInputCell';
import { OperationRuleStore } from './OperationRuleStore';
import type { SuggestionKind } from './suggestionKinds';

/**
 * Required, unlike in screens that can open without parameters: the store needs the type both to
 * read and to save the strategy.
 */
interface Params {
  /** The suggestions from which the page was opened. */
  type: SuggestionKind;
  onSaved?: () => void;
}

const { funcSetting, goods } = Features;

/**
 * Each entry holds the heading, the field's title, the name in the strategy and the right that
 * makes it editable. The name also serves as React key and as the key of the change, so it must be
 * unique and match the store's field. The days for unsalable goods need another right, and the
 * store also sends them by a separate call.
 */
const GROUPS = [
  ['returnAndMove', 'notSoldFor', 'salesWarningDays', funcSetting.setting],
  ['unsalableOffers', 'notSoldFor', 'unsalableWarningDays', goods.statisticalStock],
  ['actTime', 'offerLasts', 'actPreSetDays', funcSetting.setting],
] as const satisfies [TextKey, TextKey, string, string][];

/** By which days the shop's suggestions are made. */
export const OperationRuleScreen = observer(function OperationRuleScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new OperationRuleStore(route.params.type));
  // hasChanges is passed as a function, so that it is answered at the moment of leaving and not
  // with the state of this render.
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  async function save() {
    // Editing is ended first, as the store saves the rule it holds and knows nothing of a field
    // still being edited.
    await endEditing();
    try {
      await withLoading(() => store.save());
      Toast.success(t('setSuccess'));
      // Told before going back, so the page beneath can renew itself. After a failure neither
      // happens: the screen stays open with what was entered.
      route.params.onSaved?.();
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  function rows() {
    // The default takes effect only if the rule is undefined; null would pass through.
    const { planSalesDays, replenishmentRule = { type: ReplenishmentType.BySkuWarning } } =
      store.rule;
    // The view says planDays where the strategy says planSalesDays, so the name is translated both
    // ways. Coming back, the key is left out when the view reports no days: store.change() spreads
    // the part over the rule, and an undefined value would wipe the days already set.
    return (
      <>
        <Text style={styles.heading}>{t('replenishSuggestions')}</Text>
        <ReplenishmentSpuRuleView
          rule={{ planDays: planSalesDays, replenishmentRule }}
          canEdit={PermissionSvc.hasPermission(funcSetting.setting)}
          onChange={({ planDays, ...part }) =>
            store.change({ ...part, ...(planDays !== undefined && { planSalesDays: planDays }) })
          }
        />
        {GROUPS.map(([heading, title, name, right]) => (
          <FormGroup key={name} heading={t(heading)}>
            <FormInputCell
              title={t(title)}
              unit={t('dayUnit')}
              value={store.rule[name]}
              editable={PermissionSvc.hasPermission(right)}
              onChange={(days) => store.change({ [name]: days })}
            />
          </FormGroup>
        ))}
      </>
    );
  }

  return (
    <SettingPage title={t('suggestionRule')} source={store} onSave={save} onBack={leave}>
      {rows}
    </SettingPage>
  );
});

function FormGroup({ heading, children }: { heading: string; children: React.ReactNode }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      <Text style={styles.heading}>{heading}</Text>
      {children}
    </>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    heading: { ...texts(theme).note, paddingHorizontal: 16, paddingTop: 14, paddingBottom: 6 },
  });
}

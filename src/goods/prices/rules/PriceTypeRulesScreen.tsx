import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { NewbieTaskManager } from '../../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { randomUuid } from '../../../platform/randomUuid';
import { PrecisionMode } from './PrecisionMode';
import type { PriceRule } from './PriceRule';
import { PriceRuleCard } from './PriceRuleCard';
import { PriceTypeHead } from './PriceTypeHead';
import { openPriceType, PriceTypePage } from './PriceTypePage';
import { PriceTypeRulesStore } from './PriceTypeRulesStore';

const newRule = (): PriceRule => ({
  ruleId: randomUuid(),
  shopIds: 'all',
  srcPriceType: '0',
  discount: 100,
  fixedNum: 0,
  precisionMode: PrecisionMode.Round,
});

/** Edits a price type with the rule that holds in all shops. */
export const PriceTypeRulesScreen = observer(function PriceTypeRulesScreen(props: ScreenProps) {
  const [store] = useState(() => openPriceType((record) => new PriceTypeRulesStore(record)));
  const styles = withPropsStyles(useTheme(), getStyles);
  useEffect(() => {
    stores.shopManageStore.loadAllShops().catch(showError);
  }, []);

  function edit(rule: PriceRule) {
    props.navigation.navigate('PriceRuleEditScreen', {
      rule,
      onSave(changed: PriceRule) {
        store?.updateRule(rule.ruleId, changed);
        NewbieTaskManager.shared().report('setSalesPriceRatioAutoCalc');
      },
    });
  }

  return (
    <PriceTypePage {...props} store={store}>
      {store ? (
        <PriceTypeHead store={store} onAutoCountChange={(isOn) => store.setAutoCount(isOn)} />
      ) : null}
      {store?.autoCountSalesPrice ? (
        <NewbieTaskWrapper taskStepKey="setSalesPriceRatioAutoCalc" autoDone={false}>
          {store.rules.map((rule, index) => (
            <PriceRuleCard
              key={rule.ruleId}
              item={rule}
              index={index}
              handleDelete={(ruleId) => store.deleteRule(ruleId)}
              handlePressEdit={edit}
            />
          ))}
          {store.rules.length ? null : (
            <DebouncedTouchable
              style={styles.add}
              accessibilityRole="button"
              onPress={() => edit(newRule())}
            >
              <Text style={styles.addText}>{t('addPriceRule')}</Text>
            </DebouncedTouchable>
          )}
        </NewbieTaskWrapper>
      ) : null}
    </PriceTypePage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    add: { height: 48, alignItems: 'center', justifyContent: 'center' },
    addText: texts(theme).link,
  });
}

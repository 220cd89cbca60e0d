import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { percentText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShareGoodsSwitch } from '../editor/ShareGoodsSwitch';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';

interface Props {
  store: BatchAddGoodsStore;
  navigation: ScreenProps['navigation'];
}

/** What holds for all goods of the batch. */
export const PropCommonHeader = observer(function PropCommonHeader({ store, navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isOn = (key: string) => Boolean(Number(store.commonProps.get(key)?.value ?? 0));
  const set = (propKey: string) => (value: boolean) => {
    store.setProps(propKey, { propKey, value: Number(value), showValue: Number(value) }, false);
  };
  const num = store.getGoodsPropsSetKeys().length;
  return (
    <View style={styles.card}>
      <FormSwitchCell
        title={t('directInv')}
        hintMessage={t('directInvTip')}
        value={isOn('directInv')}
        onValueChange={set('directInv')}
      />
      {stores.commonStore.shops.length > 1 ? (
        <ShareGoodsSwitch value={isOn('isPublic')} onValueChange={set('isPublic')} />
      ) : null}
      {store.uiConfig.showProps ? (
        <FormEditorCell
          title={t('commonAttributes')}
          placeholder={t('notSet')}
          value={num ? t('num_items_already_set', { num }) : undefined}
          onPress={() => navigation.navigate('EditPropsScreen', { store })}
        />
      ) : null}
      {store.prices.enablePriceCalculator && store.prices.seesPurchasePrice ? (
        <FormEditorCell
          title={t('commonProfitRates')}
          placeholder={t('notSet')}
          value={
            [...store.commonProfit.values()]
              .map(({ profitPersent }) => percentText(profitPersent))
              .join(' / ') || undefined
          }
          onPress={() => navigation.navigate('EditPriceCalculatorScreen', { store })}
        />
      ) : null}
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    card: {
      margin: 12,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}

import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback } from 'react';
import { StyleSheet, Text } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { SpuRange } from '../activities/ActivityApi';
import type { PickedGoods } from '../activities/ActivityEditStore';
import { ApplicableShop } from '../coupons/plans/ApplicableShop';
import { RulePage } from '../coupons/plans/RulePage';
import { useSaveAndClose } from '../useSaveAndClose';
import { useRebateRulesStore } from './RebateRulesStoreProvider';
import { EffectiveShopType, type ExecType } from './rebateRule';

interface Props extends Pick<ScreenProps, 'navigation' | 'route'> {
  execType: ExecType;
  title: string;
  tips: string;
  children: ReactNode;
}

const RANGES = [
  [SpuRange.all, 'allGoods'],
  [SpuRange.part, 'partGoods'],
  [SpuRange.exceptSpecial, 'exceptSpecialGoodsTip'],
] as const;

/** The money rule as one of its kinds: what it gives, and for what. */
export const RebateEditPage = observer(function RebateEditPage(props: Props) {
  const { navigation, route, execType, title, tips, children } = props;
  const { rebateMoneyStore: store } = useRebateRulesStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  const load = useCallback(() => store.load(execType), [store, execType]);
  const { rule } = store;

  const save = useSaveAndClose(navigation, () => store.saveAndEnable());
  const saveText = t(store.flag === 1 ? 'save' : 'saveAndEnable');

  function chooseGoods() {
    const options = RANGES.map(([, name]) => t(name));
    ActionSheet.showActionSheetWithOptions({ title: t('rebateGoods'), options }, async (index) => {
      if (index < 0) return;
      const [spuRange] = RANGES[index];
      if (spuRange !== SpuRange.part) {
        const question = { message: t('clearGoodsWhenSwitch'), showCancelBtn: true };
        if (!rule?.spuList?.length || (await asyncConfirmAlert(question)))
          store.change({ spuRange, spuList: [] });
        return;
      }
      navigation.navigate('CommonGoodsSelectionScreen', {
        enableClassMulti: true,
        selectedSpuIds: rule?.spuList?.map(({ spuId }) => spuId),
        onValueChanged: (goods: PickedGoods[]) => store.chooseGoods(goods),
      });
    });
  }

  function goodsText() {
    if (rule?.spuRange === SpuRange.part) {
      return t('chosenStyleCount', { count: rule.spuList?.length ?? 0 });
    }
    return t(rule?.spuRange === SpuRange.exceptSpecial ? 'exceptSpecialGoodsTip' : 'allGoods');
  }

  return (
    <RulePage
      {...{ navigation, route, store, title, load }}
      action={{ text: saveText, onPress: save }}
      footer={<FormFooter text={saveText} onClick={save} />}
    >
      {children}
      <SeparatorLine height={10} transparent />
      <FormEditorCell
        showSeparator
        title={t('rebateGoods')}
        value={goodsText()}
        onPress={chooseGoods}
      />
      <ApplicableShop
        editable
        applicableAll={rule?.shopIds === EffectiveShopType.All}
        onChange={(isForAll) =>
          store.change({ shopIds: isForAll ? EffectiveShopType.All : EffectiveShopType.Current })
        }
      />
      <FormSwitchCell
        title={t('giftPayCounts')}
        value={Boolean(rule?.includeGiftPay)}
        onValueChange={(includeGiftPay) => store.change({ includeGiftPay })}
      />
      <Text style={styles.tips}>{tips}</Text>
    </RulePage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    tips: { ...texts(theme).note, paddingHorizontal: 20, paddingVertical: 16 },
  });
}

import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../../components/form/endEditing';
import { FormFooter } from '../../../components/form/FormFooter';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import {
  GoodsInventoryManagerStore,
  type GoodsInventoryParams,
} from './GoodsInventoryManagerStore';
import { GoodsSizeStockEditItem } from './GoodsSizeStockEditItem';
import { SkuNumberList } from './SkuNumberList';
import type { SkuNumbers } from './SkuNumbers';

/** What the shop has of a style by colour and size, to look at or to correct. */
export const GoodsInventoryManagerScreen = observer(function GoodsInventoryManagerScreen({
  navigation,
  route,
}: ScreenProps<GoodsInventoryParams>) {
  const [store, setStore] = useState(() => new GoodsInventoryManagerStore(route.params));
  const { numbers, canEdit } = store;
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  const correct = () => setStore(new GoodsInventoryManagerStore({ ...route.params, type: 'edit' }));

  async function save() {
    endEditing();
    try {
      const asks = store.hasChanges && store.needsGoodsSaved;
      const question = { message: t('saveGoodsEntryStock'), confirmBtnTxt: t('save') };
      if (asks && !(await asyncConfirmAlert({ ...question, showCancelBtn: true }))) return;
      if (!(await withLoading(() => store.save()))) return;
      if (!store.isNewGoods) Toast.success(t('saveSuccess'));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('inventory')}
        navigationRightItem={store.isNewGoods ? undefined : t('adjustRecord')}
        onRightClickHandler={() =>
          navigation.navigate('GoodsStockModifyScreen', {
            existTenantSpuId: route.params.tenantSpuId,
          })
        }
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        {route.params.isEdit && <AllRow numbers={numbers} editable={canEdit} />}
        <SkuNumberList numbers={numbers} editable={canEdit} header={<Total numbers={numbers} />} />
        {canEdit && <FormFooter title={t(store.isNewGoods ? 'confirm' : 'save')} onPress={save} />}
        {store.mayCorrect && <FormFooter title={t('correctStock')} onPress={correct} />}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/** One number for all colours and sizes. */
function AllRow({ numbers, editable }: { numbers: SkuNumbers; editable: boolean }) {
  return (
    <View style={{ paddingTop: 10 }}>
      <GoodsSizeStockEditItem
        color={t('all')}
        size=""
        enableEditInv={editable}
        onValueChange={(num) => numbers.change(num)}
        onStepperValueChanged={(step) => numbers.step(step)}
      />
    </View>
  );
}

const Total = observer(function Total({ numbers }: { numbers: SkuNumbers }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.total}>
      <Text style={styles.label}>{t('total')}</Text>
      <Text style={styles.sum}>{numbers.sumOf()}</Text>
    </View>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    total: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
    },
    label: text.label,
    sum: text.amount,
  });
}

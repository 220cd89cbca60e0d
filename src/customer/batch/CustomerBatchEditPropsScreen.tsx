import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { DiscountCell } from '../../components/form/DiscountCell';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { writtenPercent } from '../../core/texts/writtenDiscount';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CHOICES } from '../page/partyChoices';
import { type BatchTarget, CustomerBatchPropsStore } from './CustomerBatchPropsStore';

interface Params extends BatchTarget {
  onSaveCb?: () => void;
}

/** Sets some properties of many customers at once. */
export const CustomerBatchEditPropsScreen = observer(function CustomerBatchEditPropsScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CustomerBatchPropsStore(route.params));
  const leave = useUnsavedWork({ ...props, hasChanges: () => store.serPropsData.size > 0 });
  const shown = (key: Parameters<typeof store.set>[0]) => store.serPropsData.get(key)?.showVal;

  async function choose(key: 'rank' | 'priceType', title: TextKey) {
    try {
      const choices = await CHOICES[key]();
      const options = choices.map(({ name }) => name);
      ActionSheet.showActionSheetWithOptions({ title: t(title), options }, (index) => {
        const { name, value } = choices[index];
        store.set(key, name, value);
      });
    } catch (error) {
      showError(error);
    }
  }

  const chooseStaff = () =>
    navigation.navigate('StaffSelectionScreen', {
      title: t('ownerStaff'),
      selectHandler: ({ id, name }: StaffItem) => store.set('staffIds', name, String(id)),
    });

  async function save() {
    endEditing();
    const message = t('batchChangeConfirm', { count: store.count });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    try {
      await withLoading(() => store.save());
      Toast.success(t('operateSuccess'));
      navigation.goBack();
      route.params.onSaveCb?.();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('batchChangeProps')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          {store.enableEditRank ? (
            <FormEditorCell
              title={t('vipRank')}
              value={shown('rank')}
              placeholder={t('pleaseSelect')}
              onPress={() => choose('rank', 'vipRank')}
              showSeparator
            />
          ) : null}
          {store.enableEditDiscount ? (
            <DiscountCell
              title={t('discount')}
              value={shown('discount')}
              placeholder={writtenPercent(100)}
              onValueChangeCheck={(text) => store.discountFault(text)}
              onValueChange={(text) => store.setDiscount(text)}
              showSeparator
            />
          ) : null}
          <FormEditorCell
            title={t('priceType')}
            value={shown('priceType')}
            placeholder={t('pleaseSelect')}
            onPress={() => choose('priceType', 'priceType')}
            showSeparator
          />
          <FormEditorCell
            title={t('ownerStaff')}
            value={shown('staffIds')}
            placeholder={t('pleaseSelect')}
            onPress={chooseStaff}
          />
          <Text style={styles.tip}>{t('custNotClearTip')}</Text>
        </FormScroll>
        <FormFooter text={t('save')} onClick={save} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    tip: { ...texts(theme).note, marginTop: 10, paddingHorizontal: 16 },
  });
}

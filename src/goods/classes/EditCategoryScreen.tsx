import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RemarkView } from '../../components/form/RemarkView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { Toast } from '../../components/popup/Toast';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { fieldHint } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ratesText } from '../prices/ratesText';
import { askToStopClass } from './askToStopClass';
import { flatNodes } from './ClassTreeNode';

interface Params {
  /** Which class is changed; without one a new one is added. */
  info?: { item?: { code?: number | string }; section?: { code?: number | string } };
  onSaveCb?: () => void;
}

/** Adds a class of goods, or changes one. */
export const EditCategoryScreen = observer(function EditCategoryScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { info, onSaveCb } = route.params ?? {};
  const id = info?.item?.code || info?.section?.code || '';
  const { categoryStore: store } = stores;
  const { isEditorReady, parentsId } = store;
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasUnsavedClass });
  const parent = flatNodes(store.categoryList).find(({ key }) => key === String(parentsId));
  const parentName = parent?.title ?? store.detail?.vxCaption?.parentId;

  useEffect(() => {
    store.openEditor(id);
    return () => {
      // Beside the list, the next class is open before this one is gone.
      if (store.categoryId === id) store.clearEditor();
    };
  }, [id]);

  const change = (fields: Partial<Pick<typeof store, 'categoryName' | 'rem' | 'parentsId'>>) =>
    runInAction(() => Object.assign(store, fields));

  function save() {
    if (!store.categoryName.trim()) {
      Toast.show(t('addCheckTips'));
      return;
    }
    store.saveCategory(() => {
      navigation.goBack();
      onSaveCb?.();
    });
  }

  async function switchClass(isInUse: boolean) {
    if (isInUse || (await askToStopClass(id))) store.switchClass(isInUse);
  }

  const chooseParent = () =>
    navigation.navigate('CategoryParentsScreen', {
      classId: id,
      result: ({ code }: { code: number }) => change({ parentsId: code }),
    });

  const editPriceRatio = () =>
    navigation.navigate('EditClassPriceRatioScreen', {
      ratioConfig: store.priceRatio,
      onSave: store.setPriceRatio,
    });

  const pricesFollowClass =
    PermissionSvc.hasPermission(Features.goodsClass.edit) &&
    stores.commonStore.systemParam.init_price_from_spu_class_price_rule === '1';

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(id ? 'classEdit' : 'classAdd')}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <SeparatorLine height={10} transparent />
          <FormEditorCell
            required
            title={t('className')}
            placeholder={fieldHint(t('className'))}
            maxLength={30}
            editable={isEditorReady}
            value={store.categoryName}
            onValueChange={(categoryName) => change({ categoryName })}
          />
          <FormEditorCell
            title={t('classParent')}
            value={parentsId ? parentName : t('noClassParent')}
            readOnly
            onPress={isEditorReady ? chooseParent : undefined}
          />
          {id ? (
            <FormSwitchCell
              title={t('isInUse')}
              editable={isEditorReady}
              value={String(store.flags) === '1'}
              onValueChange={switchClass}
            />
          ) : null}
          {pricesFollowClass ? (
            <FormEditorCell
              title={t('priceCalScale')}
              value={ratesText(store.priceRatio)}
              readOnly
              onPress={isEditorReady ? editPriceRatio : undefined}
            />
          ) : null}
          <SeparatorLine height={10} transparent />
          <RemarkView
            editable={isEditorReady}
            value={store.rem}
            onChangeText={(rem) => change({ rem })}
          />
        </FormScroll>
        <FormFooter title={t('save')} disabled={!isEditorReady} onPress={save} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

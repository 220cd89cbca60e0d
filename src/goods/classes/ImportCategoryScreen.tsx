import { observer } from 'mobx-react-lite';
import { useMemo, useState } from 'react';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsCategoryApi } from '../props/GoodsCategoryApi';
import { syncClasses } from './CategoryStore';
import { type ClassTreeNode, getTreeList } from './ClassTreeNode';
import { TreeListView } from './TreeListView';

/** Takes standard classes over into the shop's own tree. */
export const ImportCategoryScreen = observer(function ImportCategoryScreen({
  navigation,
}: ScreenProps) {
  const { answer, unread } = useReading(() => GoodsCategoryApi.fetchMatCategoryList());
  const tree = useMemo(() => getTreeList(answer?.data.options ?? [], ''), [answer]);
  const [saveKey] = useState(() => new SaveKey('standard classes'));

  async function take(pick: ClassTreeNode | ClassTreeNode[]) {
    const ids = [pick].flat().map(({ key }) => Number(key));
    if (!ids.length) {
      Toast.show(t('pleaseChooseClass'));
      return;
    }
    try {
      const { data } = await withLoading(() =>
        saveKey.saveForm({ jsonParam: { ids } }, GoodsCategoryApi.importMatCategoryList),
      );
      syncClasses();
      stores.categoryStore.getCategoryTree();
      Toast.success(t('importClassDone', { count: data.val }));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('importClass')} />
      <DuoContentSafeAreaView>
        {unread ?? (
          <TreeListView mode="select" supportMultiSelect data={tree} selectedHandler={take} />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { useReading } from '../../components/list/useReading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ClassTreeNode } from './ClassTreeNode';
import { possibleParents } from './possibleParents';
import { TreeListView } from './TreeListView';

interface Params {
  /** The class that is to be moved: it can't go below itself. */
  classId?: number | string;
  result: (parent: { code: number; value: string }) => void;
}

/** Lets the user choose the class to which another one belongs. */
export const CategoryParentsScreen = observer(function CategoryParentsScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { classId, result } = route.params;
  const { categoryStore } = stores;
  const { list } = categoryStore;

  const { unread } = useReading(() => categoryStore.loadTree());

  const data = useMemo((): ClassTreeNode[] => {
    const none = { type: 'normal', level: 1, title: t('noClassParent'), selected: false } as const;
    const top = { ...none, key: '0', isExpand: true, parentKey: '', totalKey: '0', isUse: true };
    return [top, ...possibleParents(list, classId)];
  }, [list, classId]);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('classParent')} />
      <DuoContentSafeAreaView>
        {(!list.length && unread) || (
          <TreeListView
            data={data}
            tapItemHandler={({ key, title }) => {
              result({ code: Number(key), value: title });
              navigation.goBack();
            }}
          />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

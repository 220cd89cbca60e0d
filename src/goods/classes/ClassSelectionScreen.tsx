import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef } from 'react';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ClassTreeNode } from './ClassTreeNode';
import { TreeListView } from './TreeListView';

/** A class as callers get it; -1 stands for all classes. */
export interface ClassItem {
  id: number;
  title: string;
}

interface Params {
  supportMultiSelect?: boolean;
  /** The classes that are chosen already. */
  defaultSelectIds?: number[];
  /** Stopped classes can be chosen too. */
  showStopped?: boolean;
  onMultiSel?: (classes: ClassItem[]) => void;
  onSel?: (title: string, id: number) => void;
}

const ALL = -1;

const toItem = ({ key, title }: ClassTreeNode): ClassItem => ({ id: Number(key) || ALL, title });

/** Lets the user choose one class of goods or several. */
export const ClassSelectionScreen = observer(function ClassSelectionScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { supportMultiSelect, defaultSelectIds, onMultiSel, onSel, showStopped } =
    route.params ?? {};
  const { categoryStore } = stores;
  const isHandedBack = useRef(false);

  useEffect(() => {
    categoryStore.openForChoice(showStopped);
    return () => categoryStore.showStopped(false);
  }, [showStopped]);

  const { list } = categoryStore;
  const data = useMemo(() => {
    const chosen = new Set(defaultSelectIds ?? []);
    const marked = (nodes: readonly ClassTreeNode[]): ClassTreeNode[] =>
      nodes.map((node) => ({
        ...node,
        selected: chosen.has(Number(node.key)),
        ...(node.child && { child: marked(node.child) }),
      }));
    return [allClasses(chosen.has(ALL)), ...marked(list)];
  }, [list, defaultSelectIds]);

  function handBack(pick: ClassTreeNode | ClassTreeNode[]) {
    if (isHandedBack.current || !navigation.isFocused()) return;
    isHandedBack.current = true;
    if (Array.isArray(pick)) onMultiSel?.(pick.map(toItem));
    else onSel?.(pick.title, toItem(pick).id);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('class')} />
      <DuoContentSafeAreaView>
        <TreeListView
          mode="select"
          supportMultiSelect={supportMultiSelect}
          data={data}
          selectedHandler={handBack}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const allClasses = (selected: boolean): ClassTreeNode => ({
  type: 'normal',
  level: 1,
  title: t('allClass'),
  selected,
  isExpand: true,
  parentKey: '',
  totalKey: '',
  isUse: true,
});

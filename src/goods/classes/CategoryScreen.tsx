import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { IconFont } from '../../components/icons/IconFont';
import { RefreshState } from '../../components/list/RefreshState';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { askToResetOrder } from './askToResetOrder';
import type { ClassTreeNode } from './ClassTreeNode';
import { findClasses } from './findClasses';
import { MOVES } from './MoveButtons';
import { TreeListView } from './TreeListView';

interface Params {
  /** 1 maintains the classes, 2 picks one. */
  mode?: number;
  itemSelectedHandler?: (pick: { code: string; value: string }) => void;
}

const MAINTENANCE = 1;

const NO_CLASS = '0';

const noClass = (): ClassTreeNode => ({
  key: NO_CLASS,
  type: 'normal',
  level: 0,
  title: t('none'),
  selected: false,
  isExpand: true,
  parentKey: '',
  totalKey: NO_CLASS,
  isUse: true,
});

/** Top classes stand apart from one another. */
function separateGroups(rows: ClassTreeNode[], node: ClassTreeNode) {
  if (node.level !== 1 || !rows.length) return;
  rows.push({ ...node, type: 'separator', key: `${node.key}${rows.length}` });
}

/** The goods classes of the shop, to be kept in order or to pick one. */
export const CategoryScreen = observer(function CategoryScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { mode = MAINTENANCE, itemSelectedHandler } = route.params ?? {};
  const { categoryStore } = stores;
  const { list, flag, refreshing } = categoryStore;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isSorting, setIsSorting] = useState(false);
  const [filterText, setFilterText] = useState('');
  const isMaintaining = mode === MAINTENANCE;
  const mayEdit = PermissionSvc.hasPermission(Features.goodsClass.edit);

  useEffect(() => {
    categoryStore.openForChoice();
    return () => categoryStore.showStopped(false);
  }, []);

  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => isSorting,
    async ask() {
      const mayLeave = await askToResetOrder();
      if (mayLeave) categoryStore.getCategoryTree();
      return mayLeave;
    },
  });

  const rows = useMemo(() => {
    if (filterText) return findClasses(list, filterText);
    return isMaintaining ? list : [noClass(), ...list];
  }, [list, filterText, isMaintaining]);

  async function toggleSorting() {
    if (isSorting && !(await askToResetOrder())) return;
    if (isSorting) categoryStore.getCategoryTree();
    // Classes move among all others of their level.
    setFilterText('');
    setIsSorting(!isSorting);
  }

  function press({ key = '', title }: ClassTreeNode) {
    if (!isMaintaining) {
      itemSelectedHandler?.({ code: key, value: key === NO_CLASS ? '' : title });
      navigation.goBack();
    } else if (ask()) {
      const item = { code: key, value: title };
      navigation.navigate('EditCategoryScreen', { mode: 'edit', info: { item } });
    }
  }

  const ask = () => PermissionSvc.hasPermissionAndShowMessage(Features.goodsClass.edit);

  function add() {
    const item = { code: '', value: '' };
    if (ask()) navigation.navigate('EditCategoryScreen', { mode: 'add', info: { item } });
  }

  async function saveOrder() {
    try {
      await categoryStore.saveOrder();
      setIsSorting(false);
      Toast.success(t('sortSaveSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('class')}
        onLeftClickHandler={leave}
        navigationRightItem={
          mayEdit && isMaintaining ? t(isSorting ? 'cancel' : 'sort') : undefined
        }
        onRightClickHandler={toggleSorting}
        enableBackToHome={isMaintaining && !isSorting ? 'always' : 'ask'}
      />
      <DuoContentSafeAreaView>
        {isSorting ? (
          <SortLegend />
        ) : (
          <View style={styles.search}>
            <SearchView
              hint={t('inputName')}
              historyKey="CategoryScreen"
              onTextChange={setFilterText}
            />
          </View>
        )}
        {isMaintaining && !isSorting ? (
          <FormSwitchCell
            title={t('showStopClass')}
            value={flag === 0}
            onValueChange={categoryStore.showStopped}
          />
        ) : null}
        <TreeListView
          showRemark
          mode={isSorting ? 'sort' : 'show'}
          data={rows}
          refreshState={refreshing ? RefreshState.HeaderRefreshing : RefreshState.Idle}
          onHeaderRefresh={isSorting ? undefined : categoryStore.getCategoryTree}
          headFreshEnable={!isSorting}
          keyboardShouldPersistTaps="handled"
          willSetRowDataHandler={separateGroups}
          tapItemHandler={press}
          onSortChange={categoryStore.moveClass}
        />
        {isSorting ? (
          <FormFooter text={t('saveSort')} onClick={saveOrder} />
        ) : (
          <View style={styles.buttons}>
            <ConfirmButton
              style={styles.button}
              isOutlined
              text={t('importClass')}
              onClick={() => ask() && navigation.navigate('ImportCategoryScreen', {})}
            />
            <ConfirmButton style={styles.button} text={t('addClass')} onClick={add} />
          </View>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

/** What the arrows beside the classes do. */
function SortLegend() {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.legend}>
      <Text style={styles.legendText}>{t('onlyMoveInSameLevel')}</Text>
      <View style={styles.moves}>
        {MOVES.map(([move, glyph, text]) => (
          <View key={move} style={styles.move}>
            <IconFont name={glyph} size={14} color={colors.qk_primaryColor} />
            <Text style={styles.legendText}>{t(text)}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    legend: { paddingHorizontal: 16, paddingVertical: 10, gap: 6 },
    legendText: texts(theme).note,
    moves: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16 },
    move: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    buttons: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingVertical: 10 },
    button: { flex: 1 },
  });
}

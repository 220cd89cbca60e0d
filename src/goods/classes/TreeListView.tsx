import { observer } from 'mobx-react-lite';
import { memo, useLayoutEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { HighlightText } from '../../components/form/HighlightText';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { Tick } from '../../components/icons/Tick';
import { EmptyView } from '../../components/list/EmptyView';
import type { ListProps } from '../../components/list/List';
import { RefreshableList } from '../../components/list/RefreshableList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ClassTreeNode } from './ClassTreeNode';
import { MoveButtons, type SortMove } from './MoveButtons';
import { TreeListStore } from './TreeListStore';
import type { TreeRow, WillSetRow } from './treeRows';

interface Props extends Omit<ListProps, 'mode' | 'data' | 'renderItem'> {
  data: readonly ClassTreeNode[];
  /** "select" picks classes, "sort" moves them, anything else shows them. */
  mode?: string;
  /** Several classes can be picked; they are handed over with the button below. */
  supportMultiSelect?: boolean;
  selectedHandler?: (pick: ClassTreeNode | ClassTreeNode[]) => void;
  /** A tap on a class where none are picked. */
  tapItemHandler?: (node: ClassTreeNode) => void;
  onSortChange?: (node: ClassTreeNode, move: SortMove) => void;
  willSetRowDataHandler?: WillSetRow;
  showRemark?: boolean;
}

const ROW_HEIGHT = 44;

/** Goods classes as a tree: the arrow of a class opens it, the class itself is picked. */
export const TreeListView = observer(function TreeListView(props: Props) {
  const {
    data,
    mode,
    supportMultiSelect = false,
    selectedHandler,
    tapItemHandler,
    onSortChange,
    willSetRowDataHandler,
    showRemark = false,
    ...listProps
  } = props;
  const isSelecting = mode === 'select';
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => {
    const created = new TreeListStore();
    created.options = { isSelecting, supportMultiSelect, willSetRow: willSetRowDataHandler };
    created.setData(data);
    return created;
  });
  useLayoutEffect(() => {
    if (store.data !== data) store.setData(data);
  }, [store, data]);

  function press(node: ClassTreeNode) {
    if (!isSelecting) tapItemHandler?.(node);
    else if (supportMultiSelect) store.onMultiSelectPress(node);
    else selectedHandler?.(store.didSelectedIcon(node));
  }

  return (
    <View style={styles.page}>
      <View style={styles.page}>
        <RefreshableList
          estimatedItemSize={ROW_HEIGHT}
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={EmptyView}
          {...listProps}
          extraData={mode}
          data={store.rows}
          keyExtractor={({ key, type }: TreeRow) => `${type} ${key}`}
          renderItem={({ item }) =>
            item.type === 'separator' ? (
              <View style={styles.gap} />
            ) : (
              <ClassRow
                store={store}
                row={item}
                showRemark={showRemark}
                isSelecting={isSelecting}
                onPress={press}
                onMove={mode === 'sort' ? onSortChange : undefined}
              />
            )
          }
        />
      </View>
      {isSelecting && supportMultiSelect ? (
        <View style={styles.footer}>
          <ConfirmButton
            style={styles.button}
            isOutlined
            text={t('reset')}
            onClick={store.onMultiSelectReset}
          />
          <ConfirmButton
            style={styles.button}
            text={t('confirm')}
            onClick={() => selectedHandler?.(store.picked)}
          />
        </View>
      ) : null}
    </View>
  );
});

interface RowProps {
  store: TreeListStore;
  row: TreeRow;
  showRemark: boolean;
  isSelecting: boolean;
  onPress: (node: ClassTreeNode) => void;
  onMove?: (node: ClassTreeNode, move: SortMove) => void;
}

const ClassRow = observer(function ClassRow(props: RowProps) {
  const { store, row, showRemark, isSelecting, onPress, onMove } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const isOpen = store.isOpen(row);
  const isPicked = isSelecting && store.isPicked(row);
  const isDeep = row.level > 2;
  return (
    <View style={styles.row}>
      {row.child ? (
        <Touchable
          hitSlop={7}
          style={styles.arrow}
          accessibilityRole="button"
          accessibilityLabel={row.title}
          aria-expanded={isOpen}
          onPress={() => store.changedExpandState(row)}
        >
          <IconFont
            name={isOpen ? 'ic_arrow_10_down2' : 'zhediezujian-weizhankai'}
            size={12}
            color="#999999"
          />
        </Touchable>
      ) : (
        <View style={styles.arrow} />
      )}
      <TouchableOpacity
        style={styles.content}
        accessibilityRole={isSelecting ? 'checkbox' : 'button'}
        aria-checked={isSelecting ? isPicked : undefined}
        disabled={Boolean(onMove)}
        onPress={() => onPress(row)}
      >
        <LevelIcon level={row.level} />
        <View style={styles.texts}>
          <HighlightText
            style={[styles.title, isDeep && styles.deepTitle, isPicked && styles.picked]}
            numberOfLines={1}
            text={row.title}
            keywords={row.highlights}
          />
          {showRemark && row.rem ? (
            <HighlightText
              style={styles.remark}
              numberOfLines={1}
              text={row.rem}
              keywords={row.highlights}
            />
          ) : null}
        </View>
        {row.isUse ? null : (
          <View style={styles.badge}>
            <Text style={styles.badgeText}>{t('noUse')}</Text>
          </View>
        )}
        {isSelecting ? <Tick isOn={isPicked} /> : null}
      </TouchableOpacity>
      {onMove ? (
        <MoveButtons
          title={row.title}
          index={row.index}
          max={row.max}
          onMove={(move) => onMove(row, move)}
        />
      ) : null}
    </View>
  );
});

/** How deep a class lies. */
const LevelIcon = memo(function LevelIcon({ level }: { level: number }) {
  if (level < 2) return null;
  return (
    <IconFont
      name="shuxingzijiediantreeChild"
      size={12}
      color="#999999"
      style={{ marginLeft: 20 * (level - 2), marginRight: 8 }}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1 },
    gap: { height: 10 },
    row: {
      minHeight: ROW_HEIGHT,
      paddingRight: 16,
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    arrow: { width: 44, height: 30, alignItems: 'center', justifyContent: 'center' },
    content: {
      flex: 1,
      minHeight: ROW_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
    },
    texts: { flex: 1, paddingVertical: 6, paddingRight: 8 },
    title: texts(theme).value,
    deepTitle: { color: colors.qk_secondaryInfoColor },
    picked: { color: colors.qk_primaryColor },
    remark: { ...texts(theme).caption, marginTop: 2 },
    badge: {
      width: 40,
      height: 18,
      marginRight: 8,
      borderRadius: 9,
      alignItems: 'center',
      justifyContent: 'center',
      opacity: 0.6,
      backgroundColor: colors.qk_tertiaryBackgroundColor,
    },
    badgeText: texts(theme).caption,
    footer: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingVertical: 8 },
    button: { flex: 1 },
  });
}

import { observer } from 'mobx-react-lite';
import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { CheckBoxText } from '../form/CheckBoxText';
import { ConfirmButton } from '../form/ConfirmButton';
import { showError } from '../popup/showError';
import { Toast } from '../popup/Toast';
import { withLoading } from '../popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import type { ListBaseStore } from './ListBaseStore';
import { TickedCount } from './TickedCount';
import type { TickedRows } from './TickedSheet';

interface Props<Row> extends Pick<TickedRows<Row>, 'ticked' | 'loadRows'> {
  /** The loaded rows. */
  rows: readonly Row[];
  /** Where they come page by page: "select all" means those of the other pages, too. */
  list?: Pick<ListBaseStore<unknown, Row>, 'isNoMoreData' | 'loadAll'>;
  /** What can be ticked at once: the loaded rows, all that match, or either. */
  all?: 'none' | 'loaded' | 'matching' | 'either';
  /** How many match, as far as that is known. */
  total?: number;
  /** Says more than "select all". */
  allText?: string;
  /** Why a row stays without a tick, where it does. */
  whyNot?: (row: Row) => string | undefined;
  /** What is done to the ticked rows. */
  action: string;
  onPress: () => void;
  /** Draws a row of the sheet that the number opens. */
  renderItem?: TickedRows<Row>['renderItem'];
  /** What else stands before the button. */
  children?: ReactNode;
}

/** Below a list in which rows are ticked. It alone counts them: a tick draws no other row again. */
export const TickedBar = observer(function TickedBar(props: Props<unknown>) {
  const { ticked, rows, list, all = 'loaded', total, renderItem, loadRows } = props;
  const { allText = t('selectAll'), whyNot } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { isAllMatching, isEverything } = ticked;
  const isEither = all === 'either';
  const tight = isEither && styles.tight;

  const unfinished = list && !isEither && !list.isNoMoreData ? list : undefined;
  const hasAll = !isAllMatching && !unfinished && ticked.hasAll(rows);

  const refusals = (asked = rows) => asked.flatMap((row) => whyNot?.(row) ?? []);

  async function toggleAll() {
    try {
      const all = unfinished ? await withLoading(() => unfinished.loadAll()) : rows;
      const [refusal] = hasAll ? [] : refusals(all);
      ticked.setAll(all, !hasAll);
      if (refusal) Toast.show(refusal);
    } catch (error) {
      showError(error);
    }
  }

  /** Beside what an earlier search found they are ticked one by one, too. */
  async function toggleMatching() {
    const found = ticked.size && list ? await withLoading(() => list.loadAll()) : undefined;
    const keys = new Set(found?.map((row) => ticked.keyOf(row)));
    if (!found || ticked.keys.every((key) => keys.has(key))) ticked.setAllMatching(!isAllMatching);
    else ticked.toggleAll(found);
  }

  function act() {
    const [refusal, ...others] = ticked.size ? [] : refusals();
    if (refusal && others.length + 1 === rows.length) Toast.show(refusal);
    else props.onPress();
  }

  const isUnknown = isAllMatching && total === undefined;

  return (
    <View style={styles.bar}>
      <View>
        {all === 'loaded' || isEither ? (
          <CheckBoxText
            style={tight}
            text={isEither ? t('allLoaded') : allText}
            value={hasAll}
            onValueChange={toggleAll}
          />
        ) : null}
        {all === 'matching' || isEither ? (
          <CheckBoxText
            style={tight}
            text={isEither ? t('allThatMatch') : allText}
            value={isEverything}
            onValueChange={() =>
              isEither ? toggleMatching().catch(showError) : ticked.toggleEverything(rows)
            }
          />
        ) : null}
      </View>
      <View style={styles.count}>
        {isUnknown ? null : (
          <TickedCount
            ticked={ticked}
            num={ticked.count(rows, total ?? 0)}
            renderItem={renderItem}
            loadRows={loadRows}
          />
        )}
      </View>
      {props.children}
      <ConfirmButton style={styles.button} text={props.action} onClick={act} />
    </View>
  );
}) as <Row>(props: Props<Row>) => ReactElement;

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    bar: {
      minHeight: 56,
      flexDirection: 'row',
      // In a long language the buttons stand below.
      flexWrap: 'wrap',
      justifyContent: 'flex-end',
      alignItems: 'center',
      columnGap: 14,
      paddingHorizontal: 16,
      paddingVertical: 4,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    tight: { minHeight: 30 },
    count: { flexGrow: 1, flexDirection: 'row' },
    button: { minWidth: 100, paddingHorizontal: 20 },
  });
}

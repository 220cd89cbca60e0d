/*
 * Shows one of two pages, income or expenses, and reports through onChange when the user asks for
 * the other one by a tab or a touch swipe. It holds no state for this: the caller owns inExpType
 * and has to pass the new value back before the page turns. Both pages are rendered each time.
 */
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector, PointerType } from 'react-native-gesture-handler';
import { TabsView } from '../../components/filter/TabsView';
import { t } from '../../core/texts/i18n';
import { InExpType } from './InExpType';

interface Props {
  inExpType: InExpType;
  onChange: (inExpType: InExpType) => void;
  renderPage: (inExpType: InExpType) => ReactElement;
}

const KINDS = [InExpType.INCOME, InExpType.EXPENSES];
const TURN = 60;

/** A tab row over the pages of both kinds, which a swipe turns too. The hidden one keeps its state. */
export function KindPages({ inExpType, onChange, renderPage }: Props) {
  const shown = KINDS.indexOf(inExpType);
  // The pan starts after 30 points sideways and gives up at 15 up or down, so vertical scrolling
  // stays with the page.
  const turn = Gesture.Pan()
    .activeOffsetX([-30, 30])
    .failOffsetY([-15, 15])
    .runOnJS(true)
    .onEnd(({ translationX, pointerType }) => {
      // With a mouse one marks text like this.
      if (pointerType !== PointerType.TOUCH || Math.abs(translationX) < TURN) return;
      // A swipe to the left is negative and goes forward: -80 on income gives index 1, expenses.
      // Past either end the index is -1 or 2, which finds nothing.
      const next = KINDS[shown + (translationX < 0 ? 1 : -1)];
      if (next) onChange(next);
    });
  const tabs = [
    { key: InExpType.INCOME, item: { title: t('titleIncome') } },
    { key: InExpType.EXPENSES, item: { title: t('titleExpenses') } },
  ];
  return (
    <View style={styles.pages}>
      <TabsView
        items={tabs}
        activeItemIndex={shown}
        onTabItemClick={(_index, { key }) => onChange(key)}
      />
      <GestureDetector gesture={turn} touchAction="pan-y" userSelect="auto">
        <View style={styles.pages}>
          {KINDS.map((kind) => (
            <View key={kind} style={kind === inExpType ? styles.pages : styles.hidden}>
              {renderPage(kind)}
            </View>
          ))}
        </View>
      </GestureDetector>
    </View>
  );
}

const styles = StyleSheet.create({ pages: { flex: 1 }, hidden: { display: 'none' } });

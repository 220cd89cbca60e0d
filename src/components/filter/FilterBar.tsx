/*
 * Draws a scrolling row of filters and, for the one that is open, a drop-down with its choices.
 * Bar and drop-down share one FilterBarMenu: a tap calls its show(), and the drop-down is rendered
 * as an overlay once the menu's opening has a rect. Which choices appear depends on the item's
 * type: the date picker, a list for a single choice, or the multi-step view for all else. A choice
 * goes back through the menu's finish() together with the functions that write it to the item.
 */
import { observer } from 'mobx-react-lite';
import {
  lazy,
  type Ref,
  Suspense,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useState,
} from 'react';
import {
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { IconFont } from '../icons/IconFont';
import { WaitingSign } from '../list/WaitingSign';
import { BackPress } from '../popup/BackPress';
import { useOverlay } from '../popup/useOverlay';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import {
  type FilterBarHost,
  FilterBarMenu,
  type FilterBarOwner,
  windowHost,
} from './FilterBarMenu';
import type { DateSpan, FilterBarModel } from './FilterBarModel';
import { FilterOptionList } from './FilterOptionList';
import { MultiStepItemView } from './MultiStepItemView';

// The calendar is large, and few visits to a list open it.
const DateModePicker = lazy(async () => ({
  default: (await import('./DateModePicker')).DateModePicker,
}));

/**
 * Applied on both sides of the bar and outside the scrolling content. The width given to
 * onContentWidth doesn't include it, so content of 300 needs a bar of 340.
 */
export const BAR_PADDING = 20;

interface FilterBarHandle {
  show(item: FilterBarModel): void;
  hide(): void;
}

interface Props extends Pick<FilterBarOwner, 'navigation' | 'onUpdateFilterParam'> {
  items: readonly FilterBarModel[];
  style?: StyleProp<ViewStyle>;
  filterItemStyle?: StyleProp<ViewStyle>;
  /** Given, even if empty, it keeps drop-downs inside the bar's own pane. */
  duoHost?: FilterBarHost | null;
  duoAnchorMode?: 'pane';
  /**
   * Not read by the component: a new value just makes the memoized bar render again, which asks
   * the host afresh whether it can measure.
   */
  duoRenderRevision?: unknown;
  /** How much room all filters would take. */
  onContentWidth?: (width: number) => void;
  ref?: Ref<FilterBarHandle>;
}

/** The row of filters above a list. A tap opens the choices below the bar. */
export const FilterBar = observer(function FilterBar(props: Props) {
  const { items, navigation, onUpdateFilterParam, duoAnchorMode } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Tests for the presence of the prop and not for its value. Left out, it means the whole window;
  // given as null or undefined, it leaves the bar without a host, and the filters stay disabled
  // until one arrives instead of opening over the window.
  const host = 'duoHost' in props ? props.duoHost : windowHost;
  // One menu for the life of the bar, as the effects, the ref and the overlay must all speak to
  // the same object.
  const [menu] = useState(() => new FilterBarMenu());

  // Runs after every render, having no dependency list, so the menu works with the current
  // callback and navigation. As a layout effect it comes before the plain effects below, and so
  // the owner is set by the time mount() and bindHost() are called.
  useLayoutEffect(() => {
    menu.owner = { host, anchorMode: duoAnchorMode, navigation, onUpdateFilterParam };
  });
  useEffect(() => {
    menu.mount();
    return () => menu.unmount();
  }, [menu]);
  // What bindHost() returns serves as the effect's cleanup, so the old host is let go before a new
  // one is bound, and the last one on unmounting.
  useEffect(() => menu.bindHost(host), [menu, host]);
  // The ref receives the menu itself, but its type shows callers no more than show() and hide().
  useImperativeHandle(props.ref, () => menu, [menu]);
  // Without a rect there is no place to draw, so nothing is handed to the overlay until the menu
  // has one.
  useOverlay(menu.opening?.rect && <DropDown menu={menu} />, () => menu.hide());

  // A missing host yields undefined here and so counts as disabled, just like one that can't
  // measure yet.
  const isDisabled = !host?.canMeasure();
  return (
    <View
      ref={(view) => {
        // Gives the menu the native view, and null on unmounting. The view is marked as not
        // collapsable because Android may otherwise drop a plain layout view, leaving nothing to
        // measure.
        menu.bar = view;
      }}
      collapsable={false}
      style={[styles.bar, props.style]}
      onLayout={() => menu.handleLayout()}
    >
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        onContentSizeChange={props.onContentWidth}
      >
        {items.map((item) => (
          <TouchableOpacity
            key={item.key}
            style={[styles.item, props.filterItemStyle]}
            disabled={isDisabled}
            accessibilityRole="button"
            aria-disabled={isDisabled}
            aria-expanded={item.isActiveItem}
            onPress={() => menu.show(item)}
          >
            <ItemLabel item={item} />
          </TouchableOpacity>
        ))}
      </ScrollView>
    </View>
  );
});

/**
 * An observer of its own, so a changed name redraws this label and not the whole row. A name that
 * is an object holds the two ends of a date span and is set in two small lines; any other is one
 * line of text.
 */
const ItemLabel = observer(function ItemLabel({ item }: { item: FilterBarModel }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { displayName, isActiveItem } = item;
  return (
    <>
      {typeof displayName === 'object' ? (
        <View>
          <Text style={styles.spanLabel}>
            {captioned(t('start'), '', ':')}
            <Text style={styles.active}>{displayName.startStr}</Text>
          </Text>
          <Text style={styles.spanLabel}>
            {captioned(t('end'), '', ':')}
            <Text style={styles.active}>{displayName.endStr}</Text>
          </Text>
        </View>
      ) : (
        <Text style={[styles.label, isActiveItem && styles.active]} numberOfLines={1}>
          {countedName(item, displayName)}
        </Text>
      )}
      <IconFont
        name={isActiveItem ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
        size={9}
        color={isActiveItem ? colors.qk_primaryColor : colors.qk_tertiaryInfoColor}
        style={styles.arrow}
      />
    </>
  );
});

/**
 * Counts names by their commas: for the multiple choice 'class', "A,B,C" becomes a count of 3. A
 * single name stays as it is, and so does an empty one, since splitting it still gives one piece.
 */
function countedName({ key, enableMulti }: FilterBarModel, name: string): string {
  const count = name.split(',').length;
  return key === 'class' && enableMulti && count > 1 ? t('categoryCount', { count }) : name;
}

/** The dimmed area below the bar with the choices at its top. */
const DropDown = observer(function DropDown({ menu }: { menu: FilterBarMenu }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { opening } = menu;
  if (!opening?.rect) return null;
  const { x, width, top, bottom } = opening.rect;
  // For a top of 120 and a bottom of 700 the mask is 580 high, the box at its top at most 530 and
  // the choices are told 430. The 50 kept back leave a strip of mask to tap. The floor of 0 keeps
  // a small pane from giving negative heights.
  const height = Math.max(0, bottom - top);
  // While the menu says no, the drop-down stays laid out but is transparent, ignores touches and
  // is hidden from screen readers. It doesn't catch the back button either, as BackPress isn't
  // mounted.
  const isInteractive = menu.isInteractive(opening);
  return (
    <View
      style={[styles.mask, { left: x, top, width, height }, !isInteractive && styles.hidden]}
      aria-hidden={!isInteractive}
    >
      {isInteractive ? <BackPress onBack={() => menu.hide()} /> : null}
      <View style={{ maxHeight: Math.max(0, height - 50) }}>
        <Choices menu={menu} maxHeight={Math.max(0, height - 150)} />
      </View>
      <Pressable
        style={styles.rest}
        accessible={false}
        focusable={false}
        testID="filter-mask"
        onPress={() => isInteractive && menu.hide()}
      />
    </View>
  );
});

const Choices = observer(function Choices({
  menu,
  maxHeight,
}: {
  menu: FilterBarMenu;
  maxHeight: number;
}) {
  const _styles = withPropsStyles(useTheme(), getStyles);
  const { opening } = menu;
  if (!opening) return null;
  const { item } = opening;

  if (item.type === 'date') {
    // Called without a span it clears the range, which is what "all time" means. That tab is
    // offered only while a range is set, as there would be nothing to clear otherwise. The writes
    // are handed over as functions, so this code changes nothing on the item itself.
    const choose = (span?: DateSpan) =>
      menu.finish(
        opening,
        () => {
          item.currentSelectedDateRange = span;
        },
        () => {
          item.displayName = item.dateDisplayName();
        },
      );
    return (
      <Suspense fallback={<WaitingSign />}>
        <ScrollView>
          <DateModePicker
            onDateRangeChanged={choose}
            onAllTime={item.currentSelectedDateRange && (() => choose())}
          />
        </ScrollView>
      </Suspense>
    );
  }
  if (item.type === 'one') {
    return (
      <FilterOptionList
        items={item.dataSource}
        currSelected={item.currentSelectedKey}
        maxHeight={maxHeight}
        onConfirm={(key) =>
          menu.finish(opening, () => {
            // Key and label are written together so that the bar never names another option than
            // the chosen one. A key that isn't among the options leaves the label empty.
            item.currentSelectedKey = key;
            item.displayName =
              item.dataSource.find((option) => option.key === key)?.displayName ?? '';
          })
        }
      />
    );
  }
  // This view gets the item itself, so finish() is given nothing more to write. It also gets a
  // function and not a flag, so it can ask at the moment of an action whether its drop-down still
  // counts, and not rely on the last render.
  return (
    <MultiStepItemView
      filterItem={item}
      supportMultiSelect={item.enableMulti}
      maxHeight={maxHeight}
      isCurrentInteraction={() => menu.isInteractive(opening)}
      onConfirm={() => menu.finish(opening, () => {})}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      height: 44,
      paddingHorizontal: BAR_PADDING,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    item: {
      minWidth: 60,
      maxWidth: 170,
      paddingVertical: 10,
      paddingRight: 14,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
    },
    label: { ...text.note, flexShrink: 1, color: colors.qk_secondaryInfoColor },
    spanLabel: {
      fontSize: ScreenScale.fontSize(11),
      lineHeight: 14,
      color: colors.qk_secondaryInfoColor,
    },
    active: { color: colors.qk_primaryColor },
    arrow: { marginLeft: 4 },
    mask: { position: 'absolute', backgroundColor: 'rgba(0,0,0,0.5)' },
    hidden: { opacity: 0, pointerEvents: 'none' },
    rest: { flex: 1 },
  });
}

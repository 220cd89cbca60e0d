import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ShopMultiSelect } from '../../components/filter/ShopMultiSelect';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { ModalDropdown } from '../../components/popup/ModalDropdown';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { ALL_SHOPS, type ShopItem } from '../shopFilter';
import { CompareChooseMode, DateChooseMode } from '../statisticsConstants';

interface SortTypeItem {
  name: string;
  selected: boolean;
}

export interface TopTitleProps {
  mode: DateChooseMode;
  compareMode?: CompareChooseMode;
  showCompareMode?: boolean;
  /** The shops to choose from; without any there is no choice. */
  shopItems?: readonly ShopItem[];
  /** "-1" for all shops, otherwise their ids joined with ",". */
  selectedShopIds?: string;
  enableMultiSelectShop?: boolean;
  sortTypeItems?: readonly SortTypeItem[];
  onShopChooseChanged?: (choice: string | string[]) => void;
  onSortTypeChooseChange?: (index: number, item: SortTypeItem) => void;
  onShowFilter?: () => void;
}

interface Props extends TopTitleProps {
  onCalenderMode: (mode: DateChooseMode) => void;
  onCompareMode?: (mode: CompareChooseMode) => void;
}

const PERIODS: Record<DateChooseMode, TextKey> = {
  [DateChooseMode.day]: 'byDay',
  [DateChooseMode.week]: 'byWeek',
  [DateChooseMode.month]: 'byMonth',
  [DateChooseMode.year]: 'byYear',
  [DateChooseMode.other]: 'custom',
};

const COMPARISONS: Record<CompareChooseMode, TextKey> = {
  [CompareChooseMode.chain]: 'Chain',
  [CompareChooseMode.lastPeriod]: 'lastPeriod',
};

/** The choices above a report: kind of period, comparison, shops and order. */
export function TopTitleView(props: Props) {
  const { mode, compareMode = CompareChooseMode.chain, shopItems = [], sortTypeItems } = props;
  const { selectedShopIds = ALL_SHOPS, enableMultiSelectShop = true } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const sorted = sortTypeItems?.find(({ selected }) => selected);

  const choice = (title: string, options: string[], onSelect: (index: number) => void) => (
    <ModalDropdown
      options={options}
      onSelect={onSelect}
      dropdownStyle={styles.dropdown}
      renderRow={(option) => (
        <Text style={styles.option} numberOfLines={2}>
          {option}
        </Text>
      )}
    >
      <ChoiceTitle>{title}</ChoiceTitle>
    </ModalDropdown>
  );

  return (
    <View style={styles.bar}>
      {choice(
        t(PERIODS[mode]),
        Object.values(PERIODS).map((key) => t(key)),
        props.onCalenderMode,
      )}
      {props.showCompareMode &&
        mode !== DateChooseMode.other &&
        choice(
          t(COMPARISONS[compareMode]),
          Object.values(COMPARISONS).map((key) => t(key)),
          (index) => props.onCompareMode?.(index),
        )}
      {sortTypeItems &&
        choice(
          sorted?.name ?? '',
          sortTypeItems.map(({ name }) => name),
          (index) => props.onSortTypeChooseChange?.(index, sortTypeItems[index]),
        )}
      {shopItems.length > 0 && (
        <ShopMultiSelect
          multiple={enableMultiSelectShop}
          value={enableMultiSelectShop ? selectedShopIds.split(',') : selectedShopIds}
          options={shopItems.map(({ key, name }) => ({ value: key, label: name }))}
          onChange={(chosen) => props.onShopChooseChanged?.(chosen)}
          style={styles.shops}
          textStyle={styles.shopsText}
        />
      )}
      {props.onShowFilter && (
        <Touchable role="button" aria-label={t('filter')} hitSlop={10} onPress={props.onShowFilter}>
          <IconFont name="ic_filter" size={16} color={colors.qk_secondaryInfoColor} />
        </Touchable>
      )}
    </View>
  );
}

function ChoiceTitle({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.choice}>
      <Text style={styles.choiceText} numberOfLines={1}>
        {children}
      </Text>
      <IconFont name="ic_arrow_10_down" size={9} color={colors.qk_tertiaryInfoColor} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      flexGrow: 1,
      flexShrink: 1,
      minHeight: 44,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'space-between',
      columnGap: 8,
      paddingHorizontal: 12,
    },
    choice: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 4,
    },
    choiceText: { ...text.body, color: colors.qk_primaryInfoColor },
    dropdown: { width: 150 },
    option: {
      ...text.body,
      minHeight: 44,
      paddingVertical: 12,
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    shops: { marginHorizontal: 4, flexShrink: 1 },
    shopsText: { minWidth: 0, flexShrink: 1, color: colors.qk_primaryInfoColor },
  });
}

/*
 * Combines a search field with a floating list of options. The parent owns the chosen ids and gets
 * a new array at each change, while the typed text and whether the list is open live here. Focus
 * opens the list, typing narrows it, and choosing leaves it open so that more can be chosen.
 */
import { type ReactNode, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { endEditing } from '../form/endEditing';
import { Touchable } from '../form/Touchable';
import { EmptyView } from '../list/EmptyView';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { SearchBar } from './SearchBar';

interface Option {
  /**
   * Identifies the option in `value` and serves as its list key, so it must be unique among the
   * options.
   */
  id: number;
}

export interface OptionProps<Item> {
  item: Item;
  /**
   * The typed text without outer spaces, whereas `matches` gets it as typed.
   */
  keyword: string;
  selected: readonly number[];
  onSelect: (item: Item) => void;
}

interface Props<Item extends Option> {
  /** The ids of what is chosen. */
  value: readonly number[];
  placeholder: string;
  options: readonly Item[];
  /** Whether the option is meant by the typed text. */
  matches: (item: Item, keyword: string) => boolean;
  /**
   * Gets the whole new choice, not the difference; clearing passes an empty array.
   */
  onSelectedChange: (ids: number[]) => void;
  renderItem: (option: OptionProps<Item>) => ReactNode;
}

/** A search field whose options open below it, several of which can be chosen. */
export function MultiSelectSearchBar<Item extends Option>(props: Props<Item>) {
  const { value, options, matches, onSelectedChange, renderItem } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isOpen, setIsOpen] = useState(false);
  const [keyword, setKeyword] = useState('');
  // With nothing typed the filter still runs, so `matches` has to accept an empty keyword for the
  // full list to show.
  const found = options.filter((item) => matches(item, keyword));

  // Toggles one id without changing `value`: from [3, 5], a tap on 5 gives [3] and a tap on 7
  // gives [3, 5, 7]. Ids hidden by the search stay chosen.
  const select = ({ id }: Item) =>
    onSelectedChange(value.includes(id) ? value.filter((other) => other !== id) : [...value, id]);

  // Clears the text too, so the list is not still narrowed when it opens again. The choice is left
  // as it is.
  function close() {
    endEditing();
    setIsOpen(false);
    setKeyword('');
  }

  return (
    <View style={styles.bar}>
      <View style={styles.row}>
        <SearchBar
          style={styles.field}
          hint={props.placeholder}
          value={keyword}
          onChangeText={setKeyword}
          onFocus={() => setIsOpen(true)}
        />
        {value.length > 0 && (
          <Touchable role="button" hitSlop={10} onPress={() => onSelectedChange([])}>
            <Text style={styles.action}>{t('clearChosen', { count: value.length })}</Text>
          </Touchable>
        )}
        {isOpen && (
          <Touchable role="button" hitSlop={10} onPress={close}>
            <Text style={styles.action}>{t('close')}</Text>
          </Touchable>
        )}
      </View>
      {isOpen && (
        <FlatList
          style={styles.list}
          data={found}
          keyExtractor={({ id }) => String(id)}
          keyboardShouldPersistTaps="always"
          ListEmptyComponent={<EmptyView />}
          renderItem={({ item }) => (
            <>{renderItem({ item, keyword: keyword.trim(), selected: value, onSelect: select })}</>
          )}
        />
      )}
    </View>
  );
}

/**
 * Shared by the row's height and the list's top, so that the list begins right under the field.
 */
const FIELD_HEIGHT = 60;

/**
 * The list is positioned absolutely and so covers what follows instead of pushing it down.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    // Above what stands below it.
    bar: { zIndex: 2, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      height: FIELD_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
    },
    field: { flex: 1 },
    action: { ...texts(theme).body, marginRight: 16, color: colors.qk_primaryColor },
    list: {
      position: 'absolute',
      top: FIELD_HEIGHT,
      left: 10,
      right: 10,
      height: 200,
      borderRadius: 8,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
      boxShadow: '0 4px 16px #00000033',
    },
  });
}

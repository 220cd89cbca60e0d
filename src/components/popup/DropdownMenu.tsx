import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { ModalDropdown } from './ModalDropdown';

interface MenuItem {
  key: string | number;
  title: string;
}

interface Props<Item extends MenuItem> {
  /** Undefined as long as they aren't known; `read` makes them known when the menu is to open. */
  items: readonly Item[] | undefined;
  read?: () => Promise<unknown>;
  onSelectItem: (item: Item) => void;
  onOpen?: () => void;
  style?: StyleProp<ViewStyle>;
  /** What opens the menu. */
  children: ReactNode;
}

export function DropdownMenu<Item extends MenuItem>(props: Props<Item>) {
  const { items, read, onSelectItem, onOpen, style, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <ModalDropdown
      options={items}
      read={read}
      style={style}
      onDropdownWillShow={() => {
        onOpen?.();
        return true;
      }}
      renderRow={({ title }) => <Text style={styles.title}>{title}</Text>}
      onSelect={(_index, item) => onSelectItem(item)}
    >
      {children}
    </ModalDropdown>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    title: {
      ...text.body,
      paddingHorizontal: 16,
      paddingVertical: 12,
      color: colors.qk_primaryInfoColor,
    },
  });
}

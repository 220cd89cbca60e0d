/*
 * Opens a list of options from a button and reports the one chosen. A press goes through
 * `Popover`, which first awaits `willShow`: this loads missing options and then lets the caller
 * refuse. The rows are drawn from the current props, so options that arrive by a new render show
 * up in a list that is already open.
 */
import { type ReactNode, useRef } from 'react';
import {
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  type ViewStyle,
} from 'react-native';
import { t } from '../../core/texts/i18n';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { Popover, type PopoverHandle } from './Popover';
import { showError } from './showError';
import { withLoading } from './withLoading';

interface Props<Option> {
  /** Undefined as long as they aren't known. */
  options: readonly Option[] | undefined;
  /** Makes them known, when the list is to open without them. */
  read?: () => Promise<unknown>;
  /** Draws an option; texts draw themselves. */
  renderRow?: (option: Option, index: number) => ReactNode;
  /**
   * Called once the list has been told to close.
   */
  onSelect: (index: number, option: Option) => void;
  /** False keeps the list closed. */
  onDropdownWillShow?: () => boolean | undefined;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  dropdownStyle?: StyleProp<ViewStyle>;
  /** The button that opens the list. */
  children: ReactNode;
}

export function ModalDropdown<Option>(props: Props<Option>) {
  const { options, read, renderRow, onSelect, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popover = useRef<PopoverHandle>(null);

  function select(index: number, option: Option) {
    // Comes first so that the list is already closing if `onSelect` opens something else or
    // throws.
    popover.current?.hide();
    onSelect(index, option);
  }

  async function willShow() {
    try {
      // An empty array counts as known and isn't read again; it opens with the `noData` line. The
      // result of `read` is dropped, so the caller has to pass what was read as new `options`.
      if (!options && read) await withLoading(read);
    } catch (error) {
      showError(error);
      // Only `false` keeps a `Popover` closed; `undefined` would open it. As the options are still
      // unknown after a failure, the next press reads again.
      return false;
    }
    // Asked after the reading, so a refusal here doesn't spare the wait.
    return props.onDropdownWillShow?.();
  }

  return (
    <Popover
      ref={popover}
      disabled={props.disabled}
      onWillShow={willShow}
      style={props.style}
      panelStyle={props.dropdownStyle}
      renderContent={() => (
        <ScrollView keyboardShouldPersistTaps="handled">
          {options?.length ? null : <Text style={styles.text}>{t('noData')}</Text>}
          {options?.map((option, index) => (
            <TouchableOpacity
              // biome-ignore lint/suspicious/noArrayIndexKey: an option is told by its place
              key={index}
              style={index > 0 && styles.line}
              accessibilityRole="menuitem"
              onPress={() => select(index, option)}
            >
              {renderRow?.(option, index) ?? <Text style={styles.text}>{String(option)}</Text>}
            </TouchableOpacity>
          ))}
        </ScrollView>
      )}
    >
      {children}
    </Popover>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    line: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    text: {
      ...text.body,
      paddingHorizontal: 16,
      paddingVertical: 12,
      color: colors.qk_primaryInfoColor,
    },
  });
}

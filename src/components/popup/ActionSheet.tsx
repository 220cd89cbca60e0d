import { useContext } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/texts/i18n';
import { keyboard } from '../../platform/keyboard';
import { kitTheme } from '../theme/kitTheme';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { PopupContext } from './ModalContainer';
import { PopupHost } from './PopupHost';

export interface ActionSheetConfig {
  title?: string;
  /** Every entry is a choice. */
  options: string[];
  /** Which of them are shown and can't be chosen. */
  closed?: readonly number[];
  cancelText?: string;
  /** Some callers give it; it changes nothing. */
  cancelButtonIndex?: number;
}

interface ContainerProps extends ActionSheetConfig {
  /** Gets the index of the chosen option, or -1 when the user cancels. */
  onClick: (index: number) => void;
}

export function ActionSheetContainer(props: ContainerProps) {
  const { title, options, closed = [], cancelText, onClick } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.container, { paddingBottom: bottom }]}>
      <View style={styles.body}>
        {!!title && (
          <View style={styles.messageContainer}>
            <Text style={styles.message}>{title}</Text>
          </View>
        )}
        <ScrollView bounces={false} style={styles.options}>
          {options.map((option, index) => (
            <Pressable
              // biome-ignore lint/suspicious/noArrayIndexKey: options may read the same
              key={index}
              role="button"
              disabled={closed.includes(index)}
              onPress={() => onClick(index)}
              style={({ pressed }) => [
                styles.item,
                (index > 0 || !!title) && styles.topBorder,
                pressed && styles.pressed,
              ]}
            >
              <Text style={[styles.itemTitle, closed.includes(index) && styles.closed]}>
                {option}
              </Text>
            </Pressable>
          ))}
        </ScrollView>
      </View>
      <Pressable
        role="button"
        onPress={() => onClick(-1)}
        style={({ pressed }) => [styles.bottomContent, pressed && styles.pressed]}
      >
        <Text style={[styles.itemTitle, styles.cancelTitle]}>{cancelText || t('cancel')}</Text>
      </Pressable>
    </View>
  );
}

interface SheetProps extends ActionSheetConfig {
  /** The user has decided, and the sheet is still there. */
  onDecide: (index: number) => void;
  onChoose: (index: number) => void;
}

function ClosingActionSheet({ onDecide, onChoose, ...config }: SheetProps) {
  const popup = useContext(PopupContext);
  let isAnswered = false;
  async function handleClick(index: number) {
    if (isAnswered) return;
    isAnswered = true;
    onDecide(index);
    await popup.close();
    if (index >= 0) onChoose(index);
  }
  return <ActionSheetContainer {...config} onClick={handleClick} />;
}

export const ActionSheet = {
  /**
   * Calls back with the index of the chosen option. When the sheet goes without a choice, whatever closed
   * it, only `onCancel` is called: who waits for an answer needs it.
   */
  showActionSheetWithOptions(
    config: ActionSheetConfig,
    callback: (index: number) => void,
    onCancel?: () => void,
  ): void {
    keyboard.dismiss();
    let decided = -1;
    const decide = (index: number) => {
      decided = index;
    };
    PopupHost.show(<ClosingActionSheet {...config} onDecide={decide} onChoose={callback} />, {
      onModalDidHidden: () => decided < 0 && onCancel?.(),
      unique: true,
      animationIn: 'slideInUp',
      animationOut: 'slideOutDown',
      containerStyle: { justifyContent: 'flex-end' },
    });
  },
};

function getStyles(theme: Theme) {
  const kit = kitTheme(theme);
  return StyleSheet.create({
    container: {
      flexShrink: 1,
      marginTop: 48,
      marginBottom: kit.actionSheet_marginBottom,
      marginHorizontal: kit.actionSheet_marginHorizontal,
      backgroundColor: kit.actionSheet_fill,
      gap: 8,
    },
    body: {
      flexShrink: 1,
      borderRadius: kit.actionSheet_borderRadius,
      overflow: 'hidden',
      backgroundColor: kit.fill_base,
    },
    messageContainer: {
      alignItems: 'center',
      paddingHorizontal: kit.h_spacing_lg,
      paddingVertical: kit.v_spacing_sm,
    },
    message: {
      color: kit.actionSheet_color_message,
      fontSize: kit.actionSheet_fontSize_message,
      lineHeight: 21,
      textAlign: 'center',
    },
    options: { flexGrow: 0 },
    item: {
      minHeight: kit.list_lg,
      paddingHorizontal: kit.h_spacing_lg,
      paddingVertical: kit.v_spacing_xs,
      alignItems: 'center',
      justifyContent: 'center',
    },
    topBorder: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: kit.border_color },
    itemTitle: {
      color: kit.actionSheet_color_option,
      fontSize: kit.actionSheet_fontSize_option,
      textAlign: 'center',
    },
    pressed: { backgroundColor: theme.colors.qk_tertiarySeparatorColor },
    bottomContent: {
      minHeight: kit.list_lg,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: kit.actionSheet_borderRadius,
      backgroundColor: kit.actionSheet_fill_bottomContent_background,
    },
    closed: { opacity: 0.4 },
    cancelTitle: { fontWeight: '600' },
  });
}

import { Component, type ReactNode, useEffect, useRef, useState } from 'react';
import {
  type KeyboardTypeOptions,
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '../../core/texts/i18n';
import { backPress } from '../../platform/backPress';
import { isNumberKeyboard } from '../../platform/numberKeyboard';
import { NumberInput } from '../form/NumberInput';
import { plainField } from '../form/plainField';
import { kitTheme } from '../theme/kitTheme';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { type ModalHandle, PopupContext } from './ModalContainer';

export interface AlertButton {
  text?: string;
  /** Runs when the alert has closed; an input alert hands over the text. */
  onPress?: (text?: string) => unknown;
  style?: 'cancel' | 'destructive';
  textStyle?: StyleProp<TextStyle>;
  buttonContainerStyle?: StyleProp<ViewStyle>;
}

export interface AlertProps {
  title?: string;
  titleStyle?: StyleProp<TextStyle>;
  message?: string;
  messageStyle?: StyleProp<TextStyle>;
  /** Content under the message. */
  renderContent?: () => ReactNode;
  alertType?: 'default' | 'input';
  placeholder?: string;
  defaultInputValue?: string;
  textInputStyle?: StyleProp<TextStyle>;
  keyboardType?: KeyboardTypeOptions;
  maxLength?: number;
  selectionColor?: string;
  buttons?: AlertButton[];
  /** Keeps the back button from doing anything while the alert is open. */
  forbidAndroidHomeBack?: boolean;
}

/** A dialog that wants a different answer to its buttons overrides `handlePress`. */
export class AlertContainer<P extends AlertProps = AlertProps> extends Component<P> {
  static override contextType = PopupContext;

  private inputText = this.props.defaultInputValue ?? '';
  private isAnswered = false;

  // An alert without a button could never be closed.
  private get buttons(): AlertButton[] {
    return this.props.buttons?.length ? this.props.buttons : [{ text: t('confirm') }];
  }

  async handlePress(index: number): Promise<void> {
    if (this.isAnswered) return;
    this.isAnswered = true;
    const { onPress } = this.buttons[index];
    try {
      await (this.context as ModalHandle).close();
      if (this.props.alertType === 'input') onPress?.(this.inputText);
      else onPress?.();
    } catch (error) {
      console.error(error);
    }
  }

  override render() {
    return (
      <AlertBox
        {...(this.props as AlertProps)}
        buttons={this.buttons}
        onChangeText={(text) => {
          this.inputText = text;
        }}
        onPressButton={(index) => this.handlePress(index)}
      />
    );
  }
}

/** They say nothing that the message doesn't, which stands alone then. */
const EMPTY_TITLES = ['hint', 'reminder', 'alertNoticeTitle'] as const;

interface BoxProps extends AlertProps {
  buttons: AlertButton[];
  onChangeText: (text: string) => void;
  onPressButton: (index: number) => void;
}

function AlertBox({
  title = t('hint'),
  message = '',
  alertType = 'default',
  buttons,
  forbidAndroidHomeBack = true,
  onPressButton,
  ...props
}: BoxProps) {
  const theme = useTheme();
  const kit = withPropsStyles(theme, kitTheme);
  const styles = withPropsStyles(theme, getStyles);
  const hasTitle = title !== '' && !EMPTY_TITLES.some((key) => title === t(key));
  const isStacked = buttons.length > 2 && kit.alert_layout_bottom !== 'right';

  const answer = useRef(() => {});
  answer.current = () => {
    const isCancel = ({ text, style }: AlertButton) => style === 'cancel' || text === t('cancel');
    const index = buttons.length === 1 ? 0 : buttons.findIndex(isCancel);
    if (index >= 0) onPressButton(index);
  };
  useEffect(
    () =>
      backPress.subscribe((isEscape) => {
        if (isEscape) answer.current();
        return isEscape || forbidAndroidHomeBack;
      }),
    [forbidAndroidHomeBack],
  );

  return (
    <View style={styles.container}>
      <View style={styles.body}>
        {hasTitle && (
          <Text testID="title" style={[styles.title, props.titleStyle]}>
            {title}
          </Text>
        )}
        {message !== '' && (
          <ScrollView bounces={false} style={styles.messageScroll}>
            <Text
              testID="message"
              selectable
              style={[
                styles.message,
                hasTitle ? styles.underTitle : styles.alone,
                alertType === 'input' && styles.messageOverInput,
                props.messageStyle,
              ]}
            >
              {message}
            </Text>
          </ScrollView>
        )}
        {props.renderContent?.()}
        {alertType === 'input' && !props.renderContent && (
          <AlertInput {...props} hasMessage={message !== ''} />
        )}
      </View>
      <View style={[styles.buttonRow, isStacked && styles.buttonColumn]}>
        {buttons.map((button, index) => {
          const isPlain = buttons.length === 2 && index === 0;
          const isLast = index === buttons.length - 1;
          return (
            <Pressable
              // biome-ignore lint/suspicious/noArrayIndexKey: a button is known by its place
              key={index}
              role="button"
              testID={`alert__button_${index}`}
              onPress={() => onPressButton(index)}
              style={({ pressed }) => [
                styles.button,
                !isStacked && styles.buttonInRow,
                !isLast && (isStacked ? styles.lineBelow : styles.lineBeside),
                pressed && styles.pressed,
                button.buttonContainerStyle,
              ]}
            >
              <Text
                numberOfLines={2}
                style={
                  button.textStyle ?? [
                    isPlain ? styles.plainText : styles.primaryText,
                    button.style === 'destructive' && styles.destructiveText,
                  ]
                }
              >
                {button.text}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

interface InputProps extends AlertProps {
  hasMessage: boolean;
  onChangeText: (text: string) => void;
}

function AlertInput({
  hasMessage,
  placeholder = '',
  defaultInputValue = '',
  textInputStyle,
  keyboardType = 'default',
  maxLength = 20,
  selectionColor,
  onChangeText,
}: InputProps) {
  const theme = useTheme();
  const kit = withPropsStyles(theme, kitTheme);
  const styles = withPropsStyles(theme, getStyles);
  const [text, setText] = useState(defaultInputValue);
  const isNumber = isNumberKeyboard(keyboardType);
  const Field = isNumber ? NumberInput : TextInput;
  return (
    <View style={[styles.inputContainer, hasMessage && styles.inputUnderMessage]}>
      <Field
        autoFocus
        testID="text-input"
        style={textInputStyle ?? styles.input}
        value={text}
        placeholder={placeholder}
        placeholderTextColor={kit.color_text_disabled}
        keyboardType={keyboardType}
        {...(isNumber && { canBeNegative: true })}
        maxLength={maxLength}
        selectionColor={selectionColor ?? theme.colors.qk_primaryColor}
        onChangeText={(next) => {
          setText(next);
          onChangeText(next);
        }}
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  const { colors } = theme;
  const kit = kitTheme(theme);
  const line = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    container: {
      width: kit.alert_width_container,
      maxWidth: '90%',
      alignSelf: 'center',
      flexShrink: 1,
      marginVertical: 48,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: kit.fill_base,
    },
    body: { flexShrink: 1 },
    title: {
      ...text.title,
      paddingTop: 20,
      paddingHorizontal: kit.h_spacing_lg,
      lineHeight: 24,
      textAlign: 'center',
    },
    messageScroll: { flexGrow: 0 },
    message: {
      ...text.label,
      paddingHorizontal: kit.h_spacing_lg,
      paddingVertical: kit.v_spacing_md,
    },
    underTitle: { paddingTop: kit.v_spacing_xs },
    alone: { color: colors.qk_primaryInfoColor },
    messageOverInput: { paddingBottom: 0 },
    inputContainer: { padding: kit.h_spacing_lg },
    inputUnderMessage: { paddingTop: kit.v_spacing_xs },
    input: {
      ...text.name,
      ...plainField,
      height: 44,
      paddingHorizontal: 12,
      borderRadius: kit.alert_borderRadius_input,
      borderWidth: kit.alert_borderWidth_input,
      backgroundColor: kit.alert_fill_input,
    },
    buttonRow: {
      flexDirection: 'row',
      borderTopWidth: kit.alert_borderBottomWidth_content,
      borderTopColor: kit.border_color,
    },
    buttonColumn: { flexDirection: 'column' },
    button: {
      minHeight: 50,
      paddingHorizontal: 12,
      paddingVertical: 8,
      alignItems: 'center',
      justifyContent: 'center',
    },
    buttonInRow: { flex: 1 },
    pressed: { backgroundColor: colors.qk_tertiarySeparatorColor },
    lineBelow: { borderBottomWidth: line, borderBottomColor: kit.border_color },
    lineBeside: { borderRightWidth: line, borderRightColor: kit.border_color },
    primaryText: {
      color: kit.alert_color_primaryButton,
      fontSize: kit.alert_fontSize_primaryButton,
      fontWeight: '600',
      textAlign: 'center',
    },
    plainText: {
      color: kit.alert_color_button,
      fontSize: kit.alert_fontSize_button,
      textAlign: 'center',
    },
    destructiveText: { color: colors.qk_redColor },
  });
}

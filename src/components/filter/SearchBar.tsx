import { type Ref, useRef, useState } from 'react';
import {
  type KeyboardTypeOptions,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '../../core/texts/i18n';
import { ClearButton } from '../form/ClearButton';
import { plainField } from '../form/plainField';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { type SearchHistoryHandle, SearchHistoryWrapper } from './SearchHistoryWrapper';

export interface SearchBarProps {
  hint?: string;
  value?: string;
  onChangeText?: (text: string) => void;
  /** The user has finished his text, or emptied the field. */
  onSubmitSearch?: (text: string) => void;
  /** Keeps the searches under this name and offers them again. */
  historyKey?: string;
  keyboardType?: KeyboardTypeOptions;
  autoFocus?: boolean;
  maxLength?: number;
  placeholderTextColor?: string;
  style?: StyleProp<ViewStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  inputRef?: Ref<TextInput>;
  onFocus?: () => void;
}

/** A search field. Without `value` it keeps its text itself. */
export function SearchBar(props: SearchBarProps) {
  const { hint = t('searchHint'), onChangeText, onSubmitSearch, historyKey } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const history = useRef<SearchHistoryHandle>(null);
  const input = useRef<TextInput>(null);
  const [ownText, setOwnText] = useState('');
  const text = props.value ?? ownText;

  function change(next: string) {
    setOwnText(next);
    onChangeText?.(next);
    // Who empties the field wants to see everything again.
    if (!next && text) onSubmitSearch?.('');
  }

  function submit(searched: string) {
    history.current?.hide();
    history.current?.save(searched);
    onSubmitSearch?.(searched);
  }

  return (
    <View style={[styles.bar, props.style]}>
      <SearchHistoryWrapper
        ref={history}
        historyKey={historyKey}
        queryValue={text}
        blurInput={() => input.current?.blur()}
      >
        <View style={[styles.field, props.contentContainerStyle]}>
          <IconFont name="ic_search" size={15} color={theme.colors.qk_tertiaryInfoColor} />
          <TextInput
            ref={(field) => {
              input.current = field;
              assignRef(props.inputRef, field);
            }}
            style={[styles.input, props.inputStyle]}
            accessibilityLabel={hint}
            placeholder={hint}
            placeholderTextColor={props.placeholderTextColor ?? theme.colors.qk_quaternaryInfoColor}
            selectionColor={theme.colors.qk_primaryColor}
            value={text}
            autoFocus={props.autoFocus}
            maxLength={props.maxLength}
            keyboardType={props.keyboardType}
            returnKeyType="search"
            onChangeText={change}
            onFocus={() => {
              props.onFocus?.();
              history.current?.show((picked) => {
                change(picked);
                submit(picked);
              });
            }}
            onBlur={() => history.current?.hide()}
            onSubmitEditing={() => submit(text)}
          />
          {text ? <ClearButton size={16} onPress={() => change('')} /> : null}
        </View>
      </SearchHistoryWrapper>
    </View>
  );
}

function assignRef<T>(ref: Ref<T> | undefined, value: T | null) {
  if (typeof ref === 'function') ref(value);
  else if (ref) ref.current = value;
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  return StyleSheet.create({
    bar: {
      paddingHorizontal: 16,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 12,
      borderRadius: 22,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    input: {
      ...roles.body,
      flex: 1,
      minWidth: 0,
      height: 44,
      ...plainField,
      color: colors.qk_primaryInfoColor,
    },
  });
}

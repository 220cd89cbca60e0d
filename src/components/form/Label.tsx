import { type StyleProp, Text, type TextProps, type TextStyle } from 'react-native';
import { DateUtl } from '../../core/numbers/DateUtl';
import { useTheme } from '../theme/ThemeKit';
import { HighlightText } from './HighlightText';

export type LabelType = 'default' | 'date' | 'dateTime' | 'phone' | 'num';

interface Props {
  value?: string | number | null;
  type?: LabelType | (string & {});
  /** Hides the middle of a phone number. */
  secret?: boolean;
  highlightText?: string;
  style?: StyleProp<TextStyle>;
  numberOfLines?: number;
  ellipsizeMode?: TextProps['ellipsizeMode'];
}

/** A text that formats its value by its kind. */
export function Label({ value, type, secret, highlightText, style, ...others }: Props) {
  const { qk_primaryInfoColor } = useTheme().colors;
  const text = labelText(value, type, secret);
  if (highlightText) {
    return <HighlightText text={text} keyword={highlightText} style={style} {...others} />;
  }
  return (
    <Text style={[{ color: qk_primaryInfoColor }, style]} {...others}>
      {text}
    </Text>
  );
}

export function labelText(value: Props['value'], type?: string, secret?: boolean): string {
  if (value === undefined || value === null || value === '') return '';
  const text = String(value);
  if (type === 'date') return DateUtl.dateText(value);
  if (type === 'dateTime') return DateUtl.dateTimeText(value);
  if (type === 'phone' && secret) return hiddenPhone(text);
  return text;
}

/** Enough to know a number by. Of a short one, both ends together would be all of it. */
function hiddenPhone(phone: string) {
  if (phone.length > 10) return `${phone.slice(0, 3)}****${phone.slice(-4)}`;
  return `****${phone.length > 6 ? phone.slice(-2) : ''}`;
}

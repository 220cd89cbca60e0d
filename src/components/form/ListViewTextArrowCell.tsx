import { isValidElement, type ReactNode } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import type { TextPiece } from '../../core/texts/foundPieces';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { labelText } from './Label';
import { RequiredMark } from './RequiredMark';

interface Props {
  title: ReactNode;
  titleTextStyle?: StyleProp<TextStyle>;
  /** The title in pieces, of which those that match a search stand out. */
  titlePieces?: TextPiece[] | null;
  isRequired?: boolean;
  subTitle?: ReactNode;
  subTitleHidden?: boolean;
  subTitleTextStyle?: StyleProp<TextStyle>;
  subTitleViewStyle?: StyleProp<ViewStyle>;
  value?: string | number | null;
  valueTextStyle?: StyleProp<TextStyle>;
  valueNumberOfLines?: number;
  valueType?: string;
  /** Drawn at the right in place of the value. */
  accessoryView?: ReactNode;
  arrowHidden?: boolean;
  showLightArrow?: boolean;
  lightArrowImageStyle?: StyleProp<ViewStyle>;
  tapEnable?: boolean;
  tapHandler?: () => void;
  /** Gives what stands under the row. */
  extChildren?: () => ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** The plain row of settings, pickers and details. */
export function ListViewTextArrowCell(props: Props) {
  const { tapEnable = true, tapHandler, accessoryView, showLightArrow } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const canPress = tapEnable && Boolean(tapHandler);
  const hasSubTitle = !props.subTitleHidden && Boolean(props.subTitle);

  const content = (
    <>
      <View style={[styles.row, props.style]}>
        <View style={styles.titles}>
          {props.isRequired ? <RequiredMark /> : null}
          <RowTitle {...props} style={[styles.title, props.titleTextStyle]} />
          {hasSubTitle ? (
            <View style={[styles.subTitleBox, props.subTitleViewStyle]}>
              {typeof props.subTitle === 'string' ? (
                <Text style={[styles.subTitle, props.subTitleTextStyle]}>{props.subTitle}</Text>
              ) : (
                props.subTitle
              )}
            </View>
          ) : null}
        </View>
        <View style={styles.right}>
          {accessoryView ?? (
            <Text
              style={[styles.value, props.valueTextStyle]}
              numberOfLines={props.valueNumberOfLines}
            >
              {labelText(props.value, props.valueType)}
            </Text>
          )}
          {props.arrowHidden ? null : (
            <IconFont
              name="ic_arrow_10"
              size={10}
              color={
                showLightArrow
                  ? theme.colors.qk_quaternaryInfoColor
                  : theme.colors.qk_tertiaryInfoColor
              }
              style={[styles.arrow, showLightArrow && props.lightArrowImageStyle]}
            />
          )}
        </View>
      </View>
      {props.extChildren?.()}
    </>
  );
  if (!canPress) return <View>{content}</View>;
  return (
    <TouchableOpacity accessibilityRole="button" onPress={tapHandler}>
      {content}
    </TouchableOpacity>
  );
}

interface TitleProps {
  title: ReactNode;
  titlePieces?: TextPiece[] | null;
  style: StyleProp<TextStyle>;
}

function RowTitle({ title, titlePieces, style }: TitleProps) {
  const { colors } = useTheme();
  if (isValidElement(title)) return title;
  if (!titlePieces?.length) return <Text style={style}>{title}</Text>;
  return (
    <Text style={style}>
      {titlePieces.map(({ value, highLight }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same piece may occur twice
        <Text key={`${value}${index}`} style={highLight && { color: colors.qk_primaryColor }}>
          {value}
        </Text>
      ))}
    </Text>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    titles: { flexDirection: 'row', alignItems: 'center', flexShrink: 1 },
    title: { ...text.label, flexShrink: 1 },
    subTitleBox: { flexShrink: 1, marginLeft: 20, justifyContent: 'center' },
    subTitle: { ...text.caption, marginTop: 2 },
    right: {
      flexGrow: 1,
      flexShrink: 1,
      minWidth: '20%',
      marginLeft: 12,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
    },
    value: { ...text.value, flexShrink: 1, textAlign: 'right' },
    arrow: { marginLeft: 12 },
  });
}

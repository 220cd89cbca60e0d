import type { ReactNode } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { Tick } from '../../components/icons/Tick';
import { AssetImages } from '../../components/picture/AssetImages';
import { type PictureSource, ReportingImage } from '../../components/picture/ReportingImage';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  style?: StyleProp<ViewStyle>;
  contentWrapperStyle?: StyleProp<ViewStyle>;
  imageSource?: PictureSource;
  title: string;
  subTitle?: string;
  subTitleWrapper?: StyleProp<ViewStyle>;
  showSelected?: boolean;
  /** Without it the row can neither be tapped nor marked. */
  canChecked?: boolean;
  checked?: boolean;
  onPress?: () => void;
  /** At the right edge. */
  children?: ReactNode;
}

/** A shop with its logo, name and address. */
export function ShopChooseCell(props: Props) {
  const { title, subTitle, canChecked = true, checked, onPress } = props;
  const canPress = Boolean(canChecked && onPress);
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { SPU_DEFAULT_90, SPU_DEFAULT_DARK_90 } = AssetImages.img();
  return (
    <TouchableOpacity
      style={props.style}
      disabled={!canPress}
      accessibilityRole={canPress ? 'button' : undefined}
      onPress={onPress}
    >
      <View style={[styles.row, props.contentWrapperStyle]}>
        <ReportingImage
          source={props.imageSource}
          defaultSource={theme.isDark ? SPU_DEFAULT_DARK_90 : SPU_DEFAULT_90}
          style={styles.logo}
        />
        <View style={[styles.texts, props.subTitleWrapper]}>
          <Text style={styles.title} numberOfLines={1}>
            {title}
          </Text>
          {subTitle ? (
            <Text style={styles.subTitle} numberOfLines={1}>
              {subTitle}
            </Text>
          ) : null}
        </View>
        {props.children}
        {props.showSelected && canChecked ? <Tick isOn={checked} /> : null}
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 60,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    logo: {
      width: 41,
      height: 41,
      borderRadius: 21,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
    },
    texts: { flex: 1, justifyContent: 'center', gap: 2 },
    title: { ...text.value, color: colors.qk_primaryInfoColor },
    subTitle: { ...text.body, color: colors.qk_secondaryInfoColor },
  });
}

import type { ReactNode } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import {
  getUrlFromAllByHeight,
  type PictureVariants,
} from '../../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../../components/picture/KZImageView';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { variantText } from '../../../core/texts/variantText';
import type { GoodsItem } from '../../../db/GoodsItem';

interface Props {
  /** Its pictures are those of `vxDocCaptions`. */
  goodsItem: Pick<GoodsItem, 'code' | 'name'> &
    Partial<Pick<GoodsItem, 'colorName' | 'sizeName' | 'vxDocCaptions'>>;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  /** A mark beside the name. */
  renderTitleItem?: () => ReactNode;
  renderBottomItem?: () => ReactNode;
  renderImageCover?: () => ReactNode;
  renderRightItem?: () => ReactNode;
  onBasicItemClick?: () => void;
  onTitlePress?: () => void;
}

const { getCoverFormDocVxCaption, getOrgFormDocVxCaption, getOrgPhotosFormDocVxCaption } =
  getUrlFromAllByHeight;

/** The row of a style, or of one colour and size, in lists from which bills take goods. */
export function BillGoodsBaseView(props: Props) {
  const { goodsItem, onBasicItemClick, onTitlePress } = props;
  const { code, name, colorName, sizeName } = goodsItem;
  const styles = withPropsStyles(useTheme(), getStyles);
  const pictures = goodsItem.vxDocCaptions as PictureVariants;
  return (
    <View style={[styles.row, props.style]}>
      <View>
        <KZImageView
          name={name}
          style={styles.picture}
          source={getCoverFormDocVxCaption(pictures, 'h360')}
          urls={getOrgFormDocVxCaption(pictures)}
          orgPhotos={getOrgPhotosFormDocVxCaption(pictures)}
        />
        <View style={styles.cover}>{props.renderImageCover?.()}</View>
      </View>
      <Area
        style={[styles.content, props.contentStyle]}
        role={onTitlePress ? undefined : 'button'}
        onPress={onBasicItemClick}
      >
        <View style={styles.titleLine}>
          <Area style={styles.title} onPress={onTitlePress}>
            <Text style={styles.name} numberOfLines={1}>
              {name}
            </Text>
          </Area>
          {props.renderTitleItem?.()}
        </View>
        <Text style={styles.code} numberOfLines={1}>
          {code}
        </Text>
        {colorName ? (
          <Text style={styles.variant} numberOfLines={1}>
            {variantText(colorName, sizeName)}
          </Text>
        ) : null}
        {props.renderBottomItem?.()}
      </Area>
      {props.renderRightItem?.()}
    </View>
  );
}

interface AreaProps {
  children: ReactNode;
  /** One with another button in it can't be a button itself. */
  role?: 'button';
  style: StyleProp<ViewStyle>;
  onPress?: () => void;
}

/** To be pressed only where that does something: readers of the screen call a disabled part unavailable. */
function Area({ onPress, role, ...props }: AreaProps) {
  return onPress ? (
    <TouchableOpacity {...props} accessibilityRole={role} onPress={onPress} />
  ) : (
    <View {...props} />
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const side = 90 * ScreenScale.heightScale();
  const padding = 15 * ScreenScale.marginScale();
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      padding,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: side, height: side, borderRadius: 7 },
    cover: { position: 'absolute', top: 4, left: 0, pointerEvents: 'none' },
    content: {
      flex: 1,
      minHeight: side,
      marginLeft: padding,
      justifyContent: 'space-between',
      gap: 2,
    },
    titleLine: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    title: { flexShrink: 1 },
    name: { ...text.name, fontWeight: '500' },
    variant: { ...text.body, color: colors.qk_primaryInfoColor },
    code: { ...text.body, color: colors.qk_tertiaryInfoColor },
  });
}

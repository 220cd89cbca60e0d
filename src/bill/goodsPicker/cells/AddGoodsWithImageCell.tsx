import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { IconFont } from '../../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import type { CellProps } from './CellProps';
import { CountBadges } from './CountBadges';
import { GoodsAddSPUPriceItem, GoodsStock, GoodsTag } from './GoodsFacts';
import { PickerActionsContext } from './PickerActions';
import { useBillGoodsEditableDetail } from './useBillGoodsEditableDetail';

/** Half the space between two pictures. */
export const IMAGE_CELL_MARGIN = 7.5;

interface Props extends CellProps {
  /** Otherwise the picture is as wide as its card. */
  pictureStyle?: StyleProp<ViewStyle>;
}

/** One style in a grid of pictures. A tap opens its colours and sizes, one on the picture's sign all about it. */
export const AddGoodsWithImageCell = observer(function AddGoodsWithImageCell(props: Props) {
  const { goodsItem, store, pictureStyle } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { openStyle } = useContext(PickerActionsContext);
  const openDetail = useBillGoodsEditableDetail(goodsItem);
  const open = () => openStyle(goodsItem);
  const pictures = store.realImagesMap.get(String(goodsItem.tenantSpuId));
  return (
    <TouchableOpacity style={styles.card} accessible={false} focusable={false} onPress={open}>
      <View style={[styles.frame, pictureStyle]}>
        <KZImageView
          name={goodsItem.name}
          style={styles.picture}
          source={getUrlFromAllByHeight.getCoverFormDocVxCaption(pictures, 'h360')}
          userInteractionEnabled={false}
        />
        <View style={styles.badges}>
          <CountBadges {...props} />
        </View>
        <GoodsAddSPUPriceItem {...props} isOnPicture />
        <TouchableOpacity
          style={styles.sign}
          accessibilityRole="button"
          accessibilityLabel={`${t('GoodsDetailsScreen')} ${goodsItem.name}`}
          onPress={() => openDetail()}
        >
          <View style={styles.disc}>
            <IconFont name="ic_eye" size={18} color={colors.qk_secondaryInfoColor} />
          </View>
        </TouchableOpacity>
      </View>
      <TouchableOpacity style={styles.facts} accessibilityRole="button" onPress={open}>
        <View style={styles.titleLine}>
          <Text style={styles.name} numberOfLines={2}>
            {goodsItem.name}
          </Text>
          <GoodsTag {...props} />
        </View>
        <Text style={styles.code} numberOfLines={1}>
          {goodsItem.code}
        </Text>
        <GoodsStock {...props} />
      </TouchableOpacity>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flex: 1,
      margin: IMAGE_CELL_MARGIN,
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    frame: { aspectRatio: 1 },
    picture: { width: '100%', height: '100%', borderRadius: 0 },
    badges: { position: 'absolute', top: 4, left: 0, pointerEvents: 'none' },
    sign: {
      position: 'absolute',
      top: 0,
      right: 0,
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
    },
    disc: {
      borderRadius: 12,
      padding: 3,
      backgroundColor: `${colors.qk_secondaryBackgroundColor}cc`,
    },
    facts: { padding: 10, gap: 2 },
    titleLine: { flexDirection: 'row', alignItems: 'flex-start', gap: 6 },
    name: { ...text.value, flexShrink: 1, fontWeight: '600' },
    code: { ...text.body, color: colors.qk_tertiaryInfoColor },
  });
}

import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { t } from '../../core/texts/i18n';
import { ScreenScale } from '../theme/ScreenScale';
import { KZImageView } from './KZImageView';
import type { PictureSource } from './ReportingImage';

interface Props {
  /** Stands for goods without a picture. */
  name?: string;
  item: {
    imageSource?: PictureSource;
    urls?: string[] | null;
    orgPhotos?: string[][] | null;
    /** -1 marks goods that the shop no longer sells. */
    shopSpuFlag?: number;
  };
  style?: StyleProp<ViewStyle>;
  imageWrapperStyle?: StyleProp<ViewStyle>;
}

/** The picture of goods, marked when the shop no longer sells them. */
export function GoodsKZImageView({ name, item, style, imageWrapperStyle }: Props) {
  return (
    <View style={imageWrapperStyle}>
      <KZImageView
        name={name}
        source={item.imageSource}
        urls={item.urls}
        orgPhotos={item.orgPhotos}
        style={style}
      />
      {item.shopSpuFlag === -1 ? (
        <View style={styles.mark}>
          <Text style={styles.markText}>{t('invalidGoods')}</Text>
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  mark: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#00000099',
    pointerEvents: 'none',
  },
  markText: { fontSize: ScreenScale.fontSize(11), color: '#FFF' },
});

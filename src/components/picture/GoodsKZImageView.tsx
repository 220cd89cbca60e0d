import type { ComponentProps } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { ScreenScale } from '../theme/ScreenScale';
import { KZImageView } from './KZImageView';

interface Props extends ComponentProps<typeof KZImageView> {
  /** -1 marks goods that the shop no longer sells. */
  shopSpuFlag?: number;
}

/** The picture of goods, marked when the shop no longer sells them. */
export function GoodsKZImageView({ shopSpuFlag, ...picture }: Props) {
  return (
    <View>
      <KZImageView {...picture} />
      {shopSpuFlag === -1 ? (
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

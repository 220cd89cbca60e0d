/*
 * Draws one photographed ticket as a pressable row: a sign or the photo, then title and remark,
 * then the figures. `showsPhoto` switches the whole look and not just the picture: it also allows
 * the remark a second line and puts a dashed line before the figures. Left out, it gives the
 * compact form with the sign.
 */
import { Image, TouchableOpacity, View } from 'react-native';
import { FuncIcon } from '../../components/icons/FuncIcon';
import {
  getUrlFromAllByHeight,
  type PictureRecord,
} from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { SolidColors, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { HighlightedText } from '../HighlightedText';
import type { Highlights } from '../highlights';
import { GotFigures } from './GotFigures';
import { gotRowStyles } from './gotRowStyles';

/**
 * The raw fields decide whether a line appears, while the prepared pieces supply its text:
 * `vxCaption.suppId` stands for `titlePieces` and `rem` for `remarkPieces`. Whoever builds an item
 * must therefore fill both, since pieces without their raw field aren't drawn.
 */
interface Props {
  item: Highlights & {
    vxCaption?: { suppId?: string };
    vxDocCaptions?: { docId?: PictureRecord[] };
    rem?: string;
    totalNum?: number;
    totalSum?: number;
  };
  /** The photo itself stands there instead of a sign. */
  showsPhoto?: boolean;
  onPress: () => void;
}

/** A ticket of which the shop keeps a photo. */
export function PhotographedTicketRow({ item, showsPhoto, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), gotRowStyles);
  // The captions are optional. A ticket without a supplier id has no title line, one without a
  // remark has no remark line, and without either the middle stays empty between picture and
  // figures. When `vxDocCaptions` is missing, the cover lookup is called with undefined.
  const { vxCaption, vxDocCaptions, rem, totalNum, totalSum } = item;
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
      {showsPhoto ? (
        <KZImageView
          source={getUrlFromAllByHeight.getCoverFormDocVxCaption(vxDocCaptions?.docId, 'h360')}
          userInteractionEnabled={false}
          style={styles.picture}
        />
      ) : (
        <FuncIcon
          name="eticket_hand"
          backgroundColor={SolidColors.purple}
          viewSize={40}
          showShadow={false}
        />
      )}
      <View style={styles.content}>
        {vxCaption?.suppId ? (
          <HighlightedText style={styles.name} pieces={item.titlePieces} />
        ) : null}
        {rem ? (
          <HighlightedText
            style={styles.note}
            prefix={captioned(t('remark'))}
            pieces={item.remarkPieces}
            numberOfLines={showsPhoto ? 2 : 1}
          />
        ) : null}
      </View>
      {showsPhoto ? (
        <Image
          source={require('../../resource/img/appMarket/getGoods/cell_dash_line.png')}
          style={styles.dashes}
        />
      ) : null}
      <GotFigures num={totalNum} money={totalSum} />
    </TouchableOpacity>
  );
}

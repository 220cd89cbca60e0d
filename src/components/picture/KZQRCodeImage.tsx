/*
 * Draws a value as a QR code inside a white square, which stays blank for a missing or empty
 * value. The same value goes through opensHereOnly, and a true answer brings up a toast about it.
 */
import { useEffect } from 'react';
import {
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  View,
} from 'react-native';
import QRCode from 'react-native-qrcode-svg';
import { t } from '../../core/texts/i18n';
import { Toast } from '../popup/Toast';
import { opensHereOnly } from './opensHereOnly';

interface Props {
  value?: string | null;
  size: number;
  centerImageSource?: ImageSourcePropType;
  centerImageStyle?: StyleProp<ImageStyle>;
}

/** A QR code, always dark on white: cameras don't read it the other way round. */
export function KZQRCodeImage({ value, size, centerImageSource, centerImageStyle }: Props) {
  // The border is padding inside the square: size 200 gives 8, which leaves 200 - 2 * 8 = 184 for
  // the code.
  const border = Math.round(size * 0.04);
  const { width, borderRadius } = StyleSheet.flatten(centerImageStyle) ?? {};
  const isOutOfReach = opensHereOnly(value ?? '');

  // It depends on the answer and not on the value, so going from one such value to another shows
  // no second toast.
  useEffect(() => {
    if (isOutOfReach) Toast.show(t('codeOpensHereOnly'));
  }, [isOutOfReach]);

  // A centre image hides part of the code, hence the higher error correction H.
  return (
    <View style={[styles.frame, { width: size, height: size, padding: border }]}>
      {value ? (
        <QRCode
          value={value}
          size={size - 2 * border}
          ecl={centerImageSource ? 'H' : 'M'}
          logo={centerImageSource as never}
          logoSize={typeof width === 'number' ? width : size / 5}
          logoBorderRadius={typeof borderRadius === 'number' ? borderRadius : 4}
          logoBackgroundColor="#fff"
          logoMargin={2}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ frame: { backgroundColor: '#fff' } });

import { type ImageSourcePropType, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../../components/icons/IconFont';
import { Tick } from '../../../components/icons/Tick';
import { KZQRCodeImage } from '../../../components/picture/KZQRCodeImage';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';

interface Props {
  /** Without one the tile adds a code. */
  code?: string;
  /** Stands in the middle of the code. */
  picture?: ImageSourcePropType;
  label?: string;
  /** Absent where the tile opens something. */
  isTicked?: boolean;
  onPress: () => void;
}

const SIDE = 60;

export function ShopCodeTile({ code, picture, label, isTicked, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.tile}
      role={isTicked === undefined ? 'button' : 'checkbox'}
      aria-checked={isTicked}
      accessibilityLabel={label}
      onPress={onPress}
    >
      <View style={styles.frame}>
        {code ? (
          <KZQRCodeImage value={code} size={SIDE} centerImageSource={picture} />
        ) : (
          <IconFont name="shouye-xinzeng" size={37} color="#AAAAAA" />
        )}
        {isTicked === undefined ? null : <Tick isOn={isTicked} style={styles.tick} />}
      </View>
      {label ? (
        <Text style={styles.label} numberOfLines={1}>
          {label}
        </Text>
      ) : null}
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    tile: { width: 65, alignItems: 'center', gap: 4 },
    frame: {
      width: 65,
      height: 65,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: '#AAAAAA',
    },
    tick: { position: 'absolute', top: 2, right: 2, backgroundColor: '#FFF', borderRadius: 10 },
    label: { ...texts(theme).caption, color: colors.qk_secondaryInfoColor },
  });
}

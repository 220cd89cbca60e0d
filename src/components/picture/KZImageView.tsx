import { type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { t } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { AssetImages } from './AssetImages';
import { Initials } from './Initials';
import { ReportingImage, type ReportingImageProps } from './ReportingImage';

interface Props extends Omit<ReportingImageProps, 'style'> {
  /** Its first letters stand for what has no picture. */
  name?: string;
  /** Full-size pictures; with some of them a tap opens the image browser. */
  urls?: string | string[] | null;
  /** Every address of each full-size picture. */
  orgPhotos?: string[][] | null;
  /** False keeps a tap from opening the full-size pictures. */
  userInteractionEnabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A picture of goods, a ticket or a person, with a placeholder. */
export function KZImageView(props: Props) {
  const {
    name,
    urls,
    orgPhotos,
    style,
    userInteractionEnabled = true,
    defaultSource,
    ...others
  } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const images = AssetImages.img();
  const placeholder = theme.isDark ? images.SPU_DEFAULT_DARK_90 : images.SPU_DEFAULT_90;
  const photos = orgPhotos?.length ? orgPhotos : [urls ?? []].flat().filter(Boolean);
  const canOpen = userInteractionEnabled && photos.length > 0;
  const { width } = StyleSheet.flatten([styles.frame, style]);
  const picture = (
    <>
      {name ? <Initials name={name} width={typeof width === 'number' ? width : undefined} /> : null}
      <ReportingImage
        resizeMode="cover"
        {...others}
        defaultSource={defaultSource ?? (name ? undefined : placeholder)}
        style={styles.picture}
      />
    </>
  );
  if (!canOpen) return <View style={[styles.frame, style]}>{picture}</View>;
  return (
    <TouchableOpacity
      style={[styles.frame, style]}
      accessibilityLabel={t('showPicture')}
      onPress={() => navigationRef.navigate('NewImageBrowerScreen', { photos })}
    >
      {picture}
    </TouchableOpacity>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    frame: {
      width: 60,
      height: 60,
      borderRadius: 6,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryFillColor,
    },
    // Browsers would draw it below the letters that stand for it.
    picture: { position: 'relative', width: '100%', height: '100%' },
  });
}

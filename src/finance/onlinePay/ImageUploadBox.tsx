/*
 * Shows one document photo with its title, and lets it be picked anew where an upload handler is
 * given. The box keeps no photo of its own: a picked file goes to the handler, and the picture
 * changes when the parent passes another docId.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { pickImages } from '../../components/picture/pickImages';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  title: string;
  /** The photo that is there already. */
  docId?: string;
  /** Gets the file that was chosen; left out where photos can only be looked at. */
  onUpload?: (uri: string) => Promise<unknown>;
}

/** One photo of a document: to take, to replace, or to look at. */
export function ImageUploadBox({ title, docId, onUpload }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const original = getUrlFromAllByHeight.originDocURL(docId);

  async function choose() {
    const [photo] = await pickImages({ purpose: title });
    // Closing the picker without a photo ends here, with nothing uploaded and no message.
    if (!photo || !onUpload) return;
    try {
      // The await is what brings a failed upload to the catch below. The old photo stays in view
      // then, since docId hasn't changed.
      await withLoading(() => onUpload(photo));
    } catch (error) {
      showError(error);
    }
  }

  // The key mounts a new image view for each docId, so nothing of the replaced photo lingers. With
  // an upload handler the image leaves taps to the Touchable around it; without one it takes them
  // itself.
  const picture = docId ? (
    <KZImageView
      key={docId}
      style={styles.picture}
      source={{ uri: original }}
      urls={original}
      userInteractionEnabled={!onUpload}
    />
  ) : (
    <IconFont name="ic_photo" size={28} color={theme.colors.qk_quaternaryInfoColor} />
  );
  return (
    <View style={styles.column}>
      {onUpload ? (
        <Touchable
          style={styles.box}
          accessibilityRole="button"
          accessibilityLabel={title}
          onPress={choose}
        >
          {picture}
        </Touchable>
      ) : (
        <View style={styles.box}>{picture}</View>
      )}
      <Text style={styles.title}>{docId && onUpload ? t('replacePhoto', { title }) : title}</Text>
    </View>
  );
}

/**
 * Box and column share one width, so the title wraps beneath the photo. At a scale of 1.2 the box
 * is 152.4 by 100.8. The picture has square corners, and the box's overflow rounds them off.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const scale = ScreenScale.marginScale();
  return StyleSheet.create({
    column: { width: 127 * scale, alignItems: 'center', gap: 6 },
    box: {
      width: 127 * scale,
      height: 84 * scale,
      borderRadius: 6,
      overflow: 'hidden',
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    picture: { width: '100%', height: '100%', borderRadius: 0 },
    title: { ...texts(theme).caption, textAlign: 'center' },
  });
}

/*
 * Draws one picture's square: without a `docId` a button that calls `onUpload`, with one the
 * picture and a small button that calls `onClear`. It holds no state, so the caller does the
 * uploading or clearing and passes the new `docId` back in.
 */
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  /**
   * An empty string counts as no picture, so a row that clears its value with '' gets the upload
   * button back.
   */
  docId?: string;
  /**
   * Makes the square 128 a side instead of 72.
   */
  isLarge?: boolean;
  onUpload: () => void;
  /**
   * Used only beside a picture, so a place that is always empty can leave it out.
   */
  onClear?: () => void;
}

/** The place of a picture: empty it takes one, filled it shows it. */
export function UploadOneImage({ docId, isLarge, onUpload, onClear }: Props) {
  const theme = useTheme();
  const { colors } = theme;
  const styles = withPropsStyles(theme, getStyles);
  const size = isLarge ? styles.large : styles.small;
  // From here on `docId` is a string with content, which both address functions below are given.
  if (!docId) {
    return (
      <DebouncedTouchable
        style={[size, styles.empty]}
        accessibilityRole="button"
        onPress={onUpload}
      >
        <IconFont name="jia" size={20} color={colors.qk_tertiaryInfoColor} />
        <Text style={styles.caption}>{t('stickerUpload')}</Text>
      </DebouncedTouchable>
    );
  }
  // The picture fills the square, and the clear button lies over its corner without taking room
  // from it. That button shows only an icon, so its label is what a screen reader has to say.
  return (
    <View style={size}>
      <KZImageView
        style={styles.picture}
        source={getUrlFromAllByHeight.docURLWithWH(docId, 400, 400)}
        urls={getUrlFromAllByHeight.originDocURL(docId)}
      />
      <DebouncedTouchable
        style={styles.clear}
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={t('stickerRemovePicture')}
        onPress={onClear}
      >
        <IconFont name="ic_close" size={10} color="#FFF" />
      </DebouncedTouchable>
    </View>
  );
}

/**
 * Depends on the theme for the colours and the caption. The clear button is a circle because its
 * radius of 10 is half of its side of 20, and -6 lets it stick out of the corner.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    small: { width: 72, height: 72 },
    large: { width: 128, height: 128 },
    empty: {
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      borderRadius: 8,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    caption: texts(theme).caption,
    picture: { width: '100%', height: '100%', borderRadius: 8 },
    clear: {
      position: 'absolute',
      top: -6,
      right: -6,
      width: 20,
      height: 20,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 10,
      backgroundColor: '#000000A0',
    },
  });
}

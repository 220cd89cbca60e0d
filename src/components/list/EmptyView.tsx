/*
 * Fills the place of missing rows with a picture, a text and, if asked for, a button.
 * `emptyViewType` decides both the picture and the default text, and one of its values stands for
 * work still going on, which shows a spinner in place of a picture. The texts can be replaced by
 * the caller, and what the button does is up to him.
 */
import type { ReactNode } from 'react';
import {
  ActivityIndicator,
  Image,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '../../core/texts/i18n';
import { SecondaryButton } from '../form/SecondaryButton';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  emptyViewType?: 'NODATA' | 'NOPRTEM' | 'OCR-LOADING';
  /** The text under the picture. */
  desc?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /**
   * The button depends on this alone: a handler without it shows nothing.
   */
  containReload?: boolean;
  onReloadHandler?: () => void;
  /** What the button says, where it does something else. */
  reloadText?: string;
}

/**
 * The first key is the theme, the second the type. 'OCR-LOADING' has no entry because the spinner
 * is drawn before a picture is looked up; another type needs a picture in both themes. The paths
 * are written out since the bundler resolves only literal ones.
 */
const pictures = {
  light: {
    NODATA: require('../../resource/img/empty/no_data.png'),
    NOPRTEM: require('../../resource/img/empty/no_print_template.png'),
  },
  dark: {
    NODATA: require('../../resource/img/empty/no_data_dark.png'),
    NOPRTEM: require('../../resource/img/empty/no_print_template_dark.png'),
  },
};

/** What a list shows when it has no rows. */
export function EmptyView(props: Props) {
  const { emptyViewType = 'NODATA', desc, style, containReload, onReloadHandler } = props;
  // The default stands in only for undefined, so an empty string would leave the button without
  // words.
  const { reloadText = t('reload') } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // `desc` gives way to the default text on null or undefined, but an empty string is kept and
  // shows no text.
  return (
    <View style={[styles.container, style]}>
      {emptyViewType === 'OCR-LOADING' ? (
        <ActivityIndicator size="large" color={theme.colors.qk_tertiaryInfoColor} />
      ) : (
        <Image
          style={styles.picture}
          resizeMode="contain"
          source={pictures[theme.isDark ? 'dark' : 'light'][emptyViewType]}
        />
      )}
      <Text style={styles.text}>{desc ?? defaultText(emptyViewType)}</Text>
      {containReload ? (
        <SecondaryButton style={styles.reload} text={reloadText} onPress={onReloadHandler} />
      ) : null}
    </View>
  );
}

function defaultText(type: Props['emptyViewType']): string {
  if (type === 'NOPRTEM') return t('noPrintTemplate');
  return type === 'OCR-LOADING' ? t('identifying') : t('noData');
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    container: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
    picture: { width: 140, height: 105 },
    text: {
      ...text.body,
      marginTop: 12,
      textAlign: 'center',
      color: colors.qk_tertiaryInfoColor,
    },
    reload: { marginTop: 16, paddingHorizontal: 24 },
  });
}

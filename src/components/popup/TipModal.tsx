import { useContext } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { PopupContext } from './ModalContainer';
import { PopupHost } from './PopupHost';

interface TipOptions {
  title?: string;
  contentText: string;
  contentHeight?: number;
}

/** Explains something: a title and a text that may be long. */
export const TipModal = {
  show(options: TipOptions) {
    PopupHost.show(<Tip {...options} />, { maskClosable: true });
  },
};

function Tip({ title = t('hint'), contentText, contentHeight }: TipOptions) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = ScreenScale.useGlobalModalWidth();
  return (
    <View style={[styles.box, { width }]}>
      <Text style={styles.title}>{title}</Text>
      <ScrollView style={{ height: contentHeight, maxHeight: 400 }}>
        <Text style={styles.text}>{contentText}</Text>
      </ScrollView>
      <TouchableOpacity
        style={styles.button}
        accessibilityRole="button"
        onPress={() => popup.close()}
      >
        <Text style={styles.buttonText}>{t('iKnow')}</Text>
      </TouchableOpacity>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      borderRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, marginVertical: 16, textAlign: 'center' },
    text: { ...text.body, paddingHorizontal: 20, paddingBottom: 20 },
    button: {
      height: 48,
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    buttonText: { ...text.name, color: colors.qk_primaryColor },
  });
}

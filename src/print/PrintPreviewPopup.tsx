/*
 * Puts a picture of a receipt into a popup that the user closes with the button or with a tap
 * beside it. `show` chooses the title and hands the element to the popup host; the component then
 * takes its size from the window and closes itself through the popup context.
 */
import { useContext } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Touchable } from '../components/form/Touchable';
import { PopupContext } from '../components/popup/ModalContainer';
import { PopupHost } from '../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { t } from '../core/texts/i18n';
import { PaperPicture } from './PaperPicture';

const MARGIN = 16;
const MAX_WIDTH = 420;

interface Props {
  svg: string;
  title: string;
}

export function Preview({ svg, title }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const window = useWindowDimensions();
  // On a window 390 wide the box gets 358, which leaves 16 on either side; from 452 on it stays at
  // 420. The picture is 16 narrower than the box and centred, so 8 remain at each of its sides.
  const boxWidth = Math.min(window.width - 2 * MARGIN, MAX_WIDTH);
  return (
    <View style={[styles.box, { width: boxWidth, maxHeight: window.height * 0.85 }]}>
      <Text style={styles.title}>{title}</Text>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.content}>
        <PaperPicture svg={svg} width={boxWidth - MARGIN} />
      </ScrollView>
      <Touchable style={styles.button} accessibilityRole="button" onPress={() => popup.close()}>
        <Text style={styles.buttonText}>{t('close')}</Text>
      </Touchable>
    </View>
  );
}

/** Shows a receipt as it will be printed. */
export const PrintPreviewPopup = {
  // Without `isReturn` the title is that of an ordinary print.
  show(svg: string, isReturn?: boolean) {
    const title = t(isReturn ? 'returnPreview' : 'printPreview');
    PopupHost.show(<Preview svg={svg} title={title} />, { maskClosable: true });
  },
};

/**
 * Only the scrolling part may shrink: when a long receipt meets the height limit, it scrolls while
 * the title and the button keep their room.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      borderRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, marginVertical: 14, textAlign: 'center' },
    scroll: { flexShrink: 1 },
    content: { alignItems: 'center', paddingBottom: MARGIN },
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

/*
 * Shows a fixed panel of instructions around a sample QR code, with a cross that goes back to the
 * page before. Its words come from the package's constants and its looks from the themed styles,
 * so it loads nothing and keeps no state.
 */
import { Text, View } from 'react-native';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ThrottleButton } from './ThrottleButton';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

/** How the chat application's codes are saved as pictures. */
export function TouchStickerAddWechatTips({ navigation }: ScreenProps) {
  const styles = useTouchStickerThemedStyle().addWechatTips;
  const { common, edit } = useTouchStickerConstant();
  // Each pair is a heading and the text below it. The heading also serves as the React key of its
  // block, so the two headings have to differ.
  const instructions = [
    [common.wechatPersonalCodeSavePath, common.wechatPersonalCodeSaveTips],
    [common.wechatLiveCodeSavePath, common.wechatLiveCodeSaveTips],
  ];
  return (
    <View style={styles.page}>
      <View style={styles.panel}>
        <ThrottleButton
          style={styles.close}
          hitSlop={16}
          accessibilityLabel={common.closeBtnTitle}
          onPress={() => navigation.goBack()}
        >
          <Text style={styles.closeText}>×</Text>
        </ThrottleButton>
        <Text style={styles.title}>{edit.saveCodeHow}</Text>
        <View style={styles.qrArea}>
          <KZQRCodeImage value="https://u.wechat.com/" size={120} />
        </View>
        {instructions.map(([path, tips]) => (
          <View key={path}>
            <Text style={styles.instructionTitle}>{path}</Text>
            <Text style={styles.instruction}>{tips}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}

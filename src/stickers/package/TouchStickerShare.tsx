import { type ComponentProps, useRef } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { saveView, shareView } from '../../components/picture/viewPicture';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { GradientColors } from '../../components/theme/ThemeKit';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { StickerCard } from '../StickerCard';
import { ThrottleButton } from './ThrottleButton';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

const MARGINS = 64;
const WIDEST = 400;

interface Way extends Pick<ComponentProps<typeof FuncIcon>, 'name' | 'backgroundColor'> {
  label: string;
  send: (view: Parameters<typeof shareView>[0]) => Promise<unknown>;
}

/** A sticker's QR code, to be sent or saved. */
export function TouchStickerShare({ navigation, route }: ScreenProps<{ code: string }>) {
  const { common, share: styles } = useTouchStickerThemedStyle();
  const constant = useTouchStickerConstant();
  const { title, friend, moments, save } = constant.share;
  const { width, height } = useLayout();
  const card = useRef<View>(null);
  const { green, orange } = GradientColors;
  const ways: Way[] = [
    { label: friend, name: 'denglu_weixin', backgroundColor: green, send: shareView },
    { label: moments, name: 'ic_photo', backgroundColor: green, send: shareView },
    { label: save, name: 'ic_export', backgroundColor: orange, send: saveView },
  ];
  return (
    <View style={common.page}>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView style={common.page}>
        <ScrollView contentContainerStyle={styles.content}>
          <StickerCard
            ref={card}
            code={route.params.code}
            width={Math.min(WIDEST, Math.min(width, height) - MARGINS)}
          />
        </ScrollView>
        <View style={styles.bottomSheet}>
          <View style={styles.buttons}>
            {ways.map(({ label, send, ...icon }) => (
              <ThrottleButton key={label} style={styles.button} onPress={() => send(card)}>
                <FuncIcon {...icon} viewSize={48} showShadow={false} />
                <Text style={styles.label}>{label}</Text>
              </ThrottleButton>
            ))}
          </View>
          <View style={styles.divider} />
          <ThrottleButton style={styles.cancel} onPress={() => navigation.goBack()}>
            <Text style={styles.cancelText}>{constant.common.cancelBtnTitle}</Text>
          </ThrottleButton>
        </View>
      </DuoContentSafeAreaView>
    </View>
  );
}

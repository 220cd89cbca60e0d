import { type ComponentProps, useContext, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { saveView, shareView } from '../../components/picture/viewPicture';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import {
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { StickerCard } from '../StickerCard';

interface Props {
  code: string;
}

/** A sticker's QR code above what can be done with it. */
const PasterQrContent = PopupHost.withBackableModal(({ code }: Props) => {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { bottom } = useSafeAreaInsets();
  const card = useRef<View>(null);
  return (
    <View style={styles.page}>
      <View style={styles.rest}>
        <StickerCard ref={card} code={code} width={300} />
      </View>
      <View style={[styles.sheet, { paddingBottom: bottom }]}>
        <View style={styles.actions}>
          <Action
            title={t('saveToAlbum')}
            name="ic_export"
            backgroundColor={GradientColors.orange}
            onPress={() => saveView(card)}
          />
          <Action
            title={t('share')}
            name="ic_share"
            backgroundColor={GradientColors.green}
            onPress={() => shareView(card)}
          />
        </View>
        <DebouncedTouchable
          style={styles.cancel}
          accessibilityRole="button"
          onPress={() => popup.close()}
        >
          <Text style={styles.cancelText}>{t('cancel')}</Text>
        </DebouncedTouchable>
      </View>
    </View>
  );
});

interface ActionProps extends Pick<ComponentProps<typeof FuncIcon>, 'name' | 'backgroundColor'> {
  title: string;
  onPress: () => void;
}

function Action({ title, onPress, ...icon }: ActionProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable style={styles.action} accessibilityRole="button" onPress={onPress}>
      <FuncIcon {...icon} showShadow={false} />
      <Text style={styles.title}>{title}</Text>
    </DebouncedTouchable>
  );
}

/** Only its own buttons and the back key close it. */
export const PasterQrModal = {
  show: (params: Props) =>
    PopupHost.show(<PasterQrContent {...params} />, {
      unique: true,
      maskClosable: false,
      animationIn: 'slideInUp',
      containerStyle: { justifyContent: 'flex-end' },
    }),
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { width: '100%', gap: 24 },
    rest: { alignItems: 'center' },
    sheet: {
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    actions: { height: 120, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
    action: { width: 110, alignItems: 'center', gap: 8 },
    title: text.note,
    cancel: {
      height: 50,
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    cancelText: text.name,
  });
}

/*
 * Draws the form in which a shop, and if wanted a sticker to copy, is chosen before the binding;
 * useBinding holds the steps behind it. The page gives that hook its props, the operations, a
 * wrapper for slow work and what to do at the end. It gets back a store with the choices, the
 * handlers for the buttons and a failure, if there is one. While a failure is set, an error view
 * with ways back and to retry stands in place of the form.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useBinding } from '../useBinding';
import { GradientShapButton } from './GradientShapButton';
import { SelectionButton } from './SelectionButton';
import { ShapButton } from './ShapButton';
import { useTouchStickerTheme } from './stickerTheme';
import { useStickerOperations } from './useStickerOperations';
import {
  useTouchSticker,
  useTouchStickerConstant,
  useTouchStickerThemedStyle,
} from './useTouchSticker';

/** Binds a new sticker to a shop. */
export const TouchStickerBind = observer(function TouchStickerBind(
  props: ScreenProps<{ code: string }>,
) {
  const { config, other } = useTouchSticker();
  const { common, bind: styles } = useTouchStickerThemedStyle();
  const { theme } = useTouchStickerTheme();
  const texts = useTouchStickerConstant().bind;
  const operations = useStickerOperations();
  const { store, failure, bind, retry, chooseShop, chooseSticker } = useBinding(props, {
    operations,
    // Puts the host's loading toast around a piece of work. The result or the error of the work
    // still reaches the caller, as nothing is caught here.
    async withLoading(work) {
      other.Toast.loading();
      try {
        // The await matters: with a bare return of the promise, the finally block would run at
        // once and the toast would vanish while the work still goes on.
        return await work();
      } finally {
        other.Toast.dismiss();
      }
    },
    // Where to go after the binding is left to the handler in the config, so this page names no
    // next route itself.
    onBound: (code) => config.handler.bindSuccessJump(code),
  });

  // A failure of 'shops' gets its own headline, and any other counts as a failed binding. In the
  // form, clearing a choice calls the same store method without an argument. The bind button waits
  // for a shop but not for a sticker to copy, which may stay empty.
  return (
    <View style={common.page}>
      <LinearGradient
        colors={theme.lightOrangeGradientBackground}
        style={StyleSheet.absoluteFill}
      />
      <NavigationHeaderWithRoute navigationTitleItem={texts.title} />
      <DuoContentSafeAreaView style={styles.page}>
        {failure ? (
          <View style={styles.errorView}>
            <Text style={styles.errorTitle}>
              {failure.of === 'shops' ? texts.shopsFailed : texts.bindFailed}
            </Text>
            <Text style={styles.errorMessage}>{failure.message}</Text>
            <View style={styles.errorButtons}>
              <ShapButton
                style={styles.backButton}
                textStyle={styles.backButtonText}
                title={texts.back}
                onPress={() => props.navigation.goBack()}
              />
              <GradientShapButton style={styles.errorButton} title={texts.retry} onPress={retry} />
            </View>
          </View>
        ) : (
          <>
            <ScrollView contentContainerStyle={styles.content}>
              <Text style={styles.title}>{texts.title}</Text>
              <Text style={styles.desc}>{texts.desc}</Text>
              <Text style={styles.label}>{texts.shop}</Text>
              <SelectionButton
                value={store.shop?.name}
                onSelect={chooseShop}
                onClear={() => store.chooseShop()}
              />
              <Text style={styles.label}>{texts.copy}</Text>
              <SelectionButton
                value={store.copied?.name}
                onSelect={chooseSticker}
                onClear={() => store.copy()}
              />
            </ScrollView>
            <View style={styles.bottom}>
              <GradientShapButton
                style={!store.shop && styles.disabled}
                disabled={!store.shop}
                title={texts.title}
                onPress={bind}
              />
            </View>
          </>
        )}
      </DuoContentSafeAreaView>
    </View>
  );
});

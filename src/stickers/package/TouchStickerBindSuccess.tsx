/*
 * Tells that the binding worked, shows a grid of the functions a sticker can have, and leads on to
 * the sticker's own page. The grid is worked out once, when the module loads, from the table of
 * pictures in actionTypes. The sticker's code comes in with the route and goes on unchanged to the
 * next page, whose name depends on the route under which this one was opened.
 */
import { StackActions } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActionTypeIcon, ActionTypeLabels } from './actionTypes';
import { FunctionIcon } from './FunctionIcon';
import { GradientShapButton } from './GradientShapButton';
import { useTouchStickerTheme } from './stickerTheme';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

/**
 * Keys and values of one object come in the same order, so an index means the same function in
 * both lists.
 */
const kinds = Object.keys(ActionTypeIcon);
/**
 * The search below compares objects, not their contents. FollowDouyin, FollowXhs and
 * FollowKuaishou hold the same object, so the first of them in the table gets a tile and the other
 * two are dropped. Two equal pictures written out separately would both be shown.
 */
const pictures = Object.values(ActionTypeIcon);

/** One kind for each picture: some functions share theirs. */
const shownKinds = kinds.filter((kind, index) => pictures.indexOf(ActionTypeIcon[kind]) === index);

/** Both sets of pages end the binding here, each with its own next one. */
const NEXT: Record<string, string> = { PasterBindSuccessScreen: 'PasterDetailScreen' };

/** A sticker was bound: now it can be set up. */
export function TouchStickerBindSuccess({ navigation, route }: ScreenProps<{ code: string }>) {
  const { common, bindSuccess: styles } = useTouchStickerThemedStyle();
  const { theme } = useTouchStickerTheme();
  const { bindSuccessTitle, goSetting } = useTouchStickerConstant().bind;
  const { code } = route.params;
  // Replacing takes this page off the stack, so going back from the details doesn't lead to the
  // success message again. Opened as PasterBindSuccessScreen it goes to PasterDetailScreen; under
  // a name that NEXT lacks it goes to TouchStickerDetails.
  const goSettingHandler = () =>
    navigation.dispatch(StackActions.replace(NEXT[route.name] ?? 'TouchStickerDetails', { code }));
  return (
    <View style={common.page}>
      <LinearGradient
        colors={theme.lightOrangeGradientBackground}
        style={StyleSheet.absoluteFill}
      />
      <NavigationHeaderWithRoute />
      <DuoContentSafeAreaView style={styles.page}>
        <ScrollView contentContainerStyle={styles.content}>
          <View style={styles.header}>
            <IconFont name="ic_success" size={44} color={theme.greenColor} />
            <Text style={styles.title}>{bindSuccessTitle}</Text>
          </View>
          <View style={styles.iconGrid}>
            {shownKinds.map((kind) => {
              // A kind without a label keeps its picture and just has no text below.
              const label = ActionTypeLabels[kind];
              return (
                <View key={kind} style={styles.icon}>
                  <FunctionIcon type={kind} size={40} />
                  {label ? <Text style={styles.iconName}>{t(label)}</Text> : null}
                </View>
              );
            })}
          </View>
          <GradientShapButton style={styles.button} title={goSetting} onPress={goSettingHandler} />
        </ScrollView>
      </DuoContentSafeAreaView>
    </View>
  );
}

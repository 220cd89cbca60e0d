import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { useReading } from '../../components/list/useReading';
import { useCanShare } from '../../components/picture/useCanShare';
import { saveView, shareView } from '../../components/picture/viewPicture';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type ModelTypes, ShareStore } from './ShareStore';

/** From top to bottom. */
const GROUNDS: Record<ModelTypes, [string, string]> = {
  Pink: ['#FF7A93', '#E5305A'],
  Blue: ['#5AA5FF', '#1F5FD6'],
  Green: ['#3FC38E', '#12805A'],
};

const MODELS: [model: ModelTypes, title: TextKey][] = [
  ['Pink', 'posterPink'],
  ['Blue', 'posterBlue'],
  ['Green', 'posterGreen'],
];

/** An activity as a picture for the shop's customers. */
export const ShareFRScreen = observer(function ShareFRScreen({
  route,
}: ScreenProps<{ id: number }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ShareStore(route.params.id));
  const poster = useRef<View>(null);
  const canShare = useCanShare();

  const { unread } = useReading(() => store.load());

  const isShown = store.actionData && !unread;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('activityPoster')}
        navigationRightItem={isShown && canShare ? t('share') : undefined}
        onRightClickHandler={() => shareView(poster)}
      />
      {unread}
      {isShown ? (
        <DuoContentSafeAreaView>
          <ScrollView contentContainerStyle={styles.content}>
            <View ref={poster} collapsable={false} style={styles.poster}>
              <LinearGradient colors={GROUNDS[store.model]} style={StyleSheet.absoluteFill} />
              <Text style={styles.name}>{store.actionTitle}</Text>
              <Text style={styles.period}>{store.period}</Text>
              <View style={styles.rules}>
                {store.ruleDataSource.map((rule) => (
                  <Text key={rule} style={[styles.rule, { color: GROUNDS[store.model][1] }]}>
                    {rule}
                  </Text>
                ))}
              </View>
              {store.enableShowShopInfo ? (
                <View style={styles.shop}>
                  {store.shopLogo ? (
                    <Image source={{ uri: store.shopLogo }} style={styles.logo} />
                  ) : null}
                  <Text style={styles.shopName}>{store.shopName}</Text>
                  {store.shopAddress ? (
                    <Text style={styles.address}>{store.shopAddress}</Text>
                  ) : null}
                </View>
              ) : null}
            </View>
          </ScrollView>
          <View role="radiogroup" style={styles.models}>
            {MODELS.map(([model, title]) => (
              <Touchable
                key={model}
                style={[styles.model, model === store.model && styles.chosen]}
                accessibilityRole="radio"
                accessibilityLabel={t(title)}
                aria-checked={model === store.model}
                onPress={() => store.useModel(model)}
              >
                <LinearGradient colors={GROUNDS[model]} style={styles.small}>
                  <View style={styles.smallRules} />
                </LinearGradient>
              </Touchable>
            ))}
          </View>
          <FormSwitchCell
            title={t('showShopOnPoster')}
            value={store.enableShowShopInfo}
            onValueChange={(isShown: boolean) => store.setShowShopInfo(isShown)}
          />
          <FormFooter text={t('saveToAlbum')} onPress={() => saveView(poster)} />
        </DuoContentSafeAreaView>
      ) : null}
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { padding: 20, alignItems: 'center' },
    poster: { width: 320, paddingHorizontal: 24, paddingVertical: 36, gap: 16, overflow: 'hidden' },
    name: { ...text.figure, fontSize: 28, textAlign: 'center', color: '#FFF' },
    period: { ...text.name, textAlign: 'center', color: '#FFF' },
    rules: { paddingVertical: 20, gap: 10, borderRadius: 12, backgroundColor: '#FFF' },
    rule: { ...text.title, textAlign: 'center' },
    shop: { alignItems: 'center', gap: 6 },
    logo: { width: 52, height: 52, borderRadius: 26 },
    shopName: { ...text.heading, textAlign: 'center', color: '#FFF' },
    address: { ...text.note, textAlign: 'center', color: '#FFF' },
    models: { flexDirection: 'row', justifyContent: 'center', gap: 14, paddingVertical: 10 },
    model: { padding: 3, borderWidth: 2, borderRadius: 8, borderColor: 'transparent' },
    chosen: { borderColor: colors.qk_primaryColor },
    small: { width: 40, height: 54, justifyContent: 'center', padding: 6, borderRadius: 4 },
    smallRules: { height: 18, borderRadius: 2, backgroundColor: '#FFF' },
  });
}

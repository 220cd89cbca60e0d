/*
 * Shows the AI functions that the user may open as a list of cards and goes to a card's screen
 * when it is touched. offeredAiFunctions decides which cards appear and in which order; this
 * screen adds the icon, the translated texts and, for the operations card, the number of unread
 * suggestions from the shared store. That number is loaded again when the screen gets the focus,
 * and the observer redraws the badge when it changes. A cardKey in the route marks one card with a
 * coloured border.
 */
import { useFocusEffect } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { type ReactElement, useCallback } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../components/form/DebouncedTouchable';
import { FuncIcon } from '../components/icons/FuncIcon';
import { IconFont } from '../components/icons/IconFont';
import {
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { DuoContentSafeAreaView } from '../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { Page } from '../duo/Page';
import { CornerBadge } from '../marketing/tiles/CornerBadge';
import { AiModelIcon, AiTryOnIcon, AiVideoIcon } from '../marketing/tiles/gradientIcons';
import type { ScreenProps } from '../navigation/ScreenProps';
import { offeredAiFunctions } from './aiFunctions';

/**
 * Keyed by the functions' own key type, so a new key without an icon here fails the type check
 * instead of leaving a card blank.
 */
const ICONS: Record<ReturnType<typeof offeredAiFunctions>[number]['key'], ReactElement> = {
  operations: <FuncIcon name="ic_analyze" backgroundColor={GradientColors.blue} />,
  texts: <FuncIcon name="ui_edit" backgroundColor={GradientColors.purple} />,
  aiTryOn: <AiTryOnIcon />,
  aiVideo: <AiVideoIcon />,
  aiModel: <AiModelIcon />,
};

/** What the shop can have done or worked out for it. */
export const AICenterScreen = observer(function AICenterScreen({
  navigation,
  route,
}: ScreenProps<{ cardKey?: string } | undefined>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { count: unreadCount } = stores.unreadSuggestions;

  // The empty dependency list keeps the callback the same between renders. With a new function
  // each time, useFocusEffect would load again after every render, and each load that changes the
  // count causes a render.
  useFocusEffect(
    useCallback(() => {
      // Not returned, because a focus effect may return only a cleanup function, and not a
      // promise.
      stores.unreadSuggestions.load();
    }, []),
  );

  // The rights are asked again at each render, since the list is built here. A count of 0 gives no
  // badge, 99 is shown as it is and 100 becomes "99+".
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('AICenterScreen')} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.cards}>
          {offeredAiFunctions().map((card) => (
            <DebouncedTouchable
              key={card.key}
              accessibilityRole="button"
              style={[styles.card, route.params?.cardKey === card.key && styles.wanted]}
              onPress={() => navigation.navigate(card.screen, card.params)}
            >
              <View>
                {ICONS[card.key]}
                {card.key === 'operations' && unreadCount ? (
                  <View style={styles.badge}>
                    <CornerBadge text={unreadCount > 99 ? '99+' : String(unreadCount)} />
                  </View>
                ) : null}
              </View>
              <View style={styles.texts}>
                <Text style={styles.title}>{t(card.title)}</Text>
                <Text style={styles.note}>{t(card.note)}</Text>
              </View>
              <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
            </DebouncedTouchable>
          ))}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // A card has its border from the start, only transparent, so marking it as wanted changes a
  // colour and doesn't shift the content by a point.
  return StyleSheet.create({
    cards: { padding: 12, gap: 12 },
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 14,
      padding: 16,
      borderRadius: 12,
      borderWidth: 1,
      borderColor: 'transparent',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    wanted: { borderColor: colors.qk_primaryColor },
    badge: { position: 'absolute', top: -4, left: '60%' },
    texts: { flex: 1, gap: 4 },
    title: text.heading,
    note: text.note,
  });
}

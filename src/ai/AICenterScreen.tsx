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
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { type TextKey, t } from '../core/texts/i18n';
import { DuoContentSafeAreaView } from '../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { AI_CENTER_CARD_KEYS } from '../marketing/home/aiCenterCards';
import { CornerBadge } from '../marketing/tiles/CornerBadge';
import { AiModelIcon, AiTryOnIcon, AiVideoIcon } from '../marketing/tiles/gradientIcons';
import type { ScreenProps } from '../navigation/ScreenProps';

interface Card {
  key: string;
  title: TextKey;
  note: TextKey;
  icon: ReactElement;
  screen: string;
  right?: string;
}

const { aiVideo, aiModel, aiTryOn } = AI_CENTER_CARD_KEYS;
const OPERATIONS = 'OperationsAssistant';
const OUTSIDE = 'OutsideServiceScreen';

const CARDS: Card[] = [
  {
    key: 'operations',
    title: 'operationsAssistant',
    note: 'operationsAssistantNote',
    icon: <FuncIcon name="ic_analyze" backgroundColor={GradientColors.red} />,
    screen: OPERATIONS,
    right: Features.customer.operations,
  },
  {
    key: 'texts',
    title: 'aiMarketingTexts',
    note: 'aiMarketingTextsNote',
    icon: <FuncIcon name="ui_edit" backgroundColor={GradientColors.purple} />,
    screen: 'AiMarketingStack',
  },
  {
    key: aiTryOn,
    title: 'aiTryOn',
    note: 'aiTryOnNote',
    icon: <AiTryOnIcon />,
    screen: 'AiTryOnScreen',
  },
  {
    key: aiVideo,
    title: 'aiVideo',
    note: 'aiVideoNote',
    icon: <AiVideoIcon />,
    screen: OUTSIDE,
  },
  {
    key: aiModel,
    title: 'aiWear',
    note: 'aiWearNote',
    icon: <AiModelIcon />,
    screen: OUTSIDE,
  },
];

/** What the shop can have done or worked out for it. */
export const AICenterScreen = observer(function AICenterScreen({
  navigation,
  route,
}: ScreenProps<{ cardKey?: string } | undefined>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { count: unreadCount } = stores.unreadSuggestions;

  useFocusEffect(
    useCallback(() => {
      stores.unreadSuggestions.load();
    }, []),
  );

  const cards = CARDS.filter(({ right }) => !right || PermissionSvc.hasPermission(right));

  function open({ screen, title }: Card) {
    navigation.navigate(screen, screen === OUTSIDE ? { title } : undefined);
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('AICenterScreen')} />
      <DuoContentSafeAreaView style={styles.page}>
        <ScrollView contentContainerStyle={styles.cards}>
          {cards.map((card) => (
            <DebouncedTouchable
              key={card.key}
              accessibilityRole="button"
              style={[styles.card, route.params?.cardKey === card.key && styles.wanted]}
              onPress={() => open(card)}
            >
              <View>
                {card.icon}
                {card.screen === OPERATIONS && unreadCount ? (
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
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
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

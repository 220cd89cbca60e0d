import { useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { StyleSheet, Text, type TouchableOpacityProps } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { BadgeHOC } from '../drawer/BadgeHOC';
import { UnreadNumber } from '../drawer/UnreadNumber';

const HINT_COLOR = '#C8C8C8';

export function SearchButton({ style, ...others }: TouchableOpacityProps) {
  const { colors, isDark } = useTheme();
  const backgroundColor = isDark ? colors.qk_tertiaryBackgroundColor : '#00000033';
  return (
    <DebouncedTouchable
      accessibilityRole="search"
      hitSlop={6}
      accessibilityLabel={t('searchPlaceholder')}
      {...others}
      style={[styles.search, { backgroundColor }, style]}
    >
      <IconFont {...IconConfigs.search} size={16} color={HINT_COLOR} />
      <Text style={styles.hint} numberOfLines={1}>
        {t('searchPlaceholder')}
      </Text>
    </DebouncedTouchable>
  );
}

interface GlyphButtonProps extends TouchableOpacityProps {
  children: ReactNode;
}

function GlyphButton(props: GlyphButtonProps) {
  return <DebouncedTouchable accessibilityRole="button" hitSlop={9} {...props} />;
}

export function ScanButton(props: TouchableOpacityProps) {
  return (
    <GlyphButton accessibilityLabel={t('scan')} {...props}>
      <IconFont name="ic_scan" size={26} color="#FFFFFF" />
    </GlyphButton>
  );
}

interface NewsButtonProps extends TouchableOpacityProps {
  icon: IconName;
  hasNews?: boolean;
  unread?: number;
  /** Asks for news whenever the button's screen comes back. */
  load: () => void;
}

function NewsButton({ icon, hasNews, unread, load, ...props }: NewsButtonProps) {
  const { colors } = useTheme();
  const navigation = useNavigation();

  useEffect(() => {
    load();
    return navigation.addListener('focus', load);
  }, [navigation, load]);

  return (
    <GlyphButton {...props}>
      <BadgeHOC
        badgeHidden={!hasNews}
        badgeStyle={[styles.dot, { backgroundColor: colors.qk_depthBgInfoColor }]}
      >
        <IconFont name={icon} size={26} color="#FFFFFF" />
        <UnreadNumber num={unread} />
      </BadgeHOC>
    </GlyphButton>
  );
}

const loadMessages = () => {
  stores.messageCenterStore.syncUnreadMessageCount().catch(() => undefined);
};

export const MessageCenterButton = observer(function MessageCenterButton(
  props: TouchableOpacityProps,
) {
  return (
    <NewsButton
      icon="ic_message"
      accessibilityLabel={t('MessageCenterScreen')}
      unread={stores.messageCenterStore.unreadMessageCount}
      load={loadMessages}
      {...props}
    />
  );
});

const loadSuggestions = () => {
  stores.unreadSuggestions.load();
};

export const AICenterButton = observer(function AICenterButton(props: TouchableOpacityProps) {
  return (
    <NewsButton
      icon="ic_ai"
      accessibilityLabel={t('aiCentre')}
      hasNews={stores.unreadSuggestions.count > 0}
      load={loadSuggestions}
      {...props}
    />
  );
});

const styles = StyleSheet.create({
  search: {
    flex: 1,
    height: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 12,
    borderRadius: 16,
  },
  hint: { flex: 1, fontSize: ScreenScale.fontSize(12), color: HINT_COLOR },
  dot: { top: 0, right: 0, width: 6, height: 6, borderRadius: 3 },
});

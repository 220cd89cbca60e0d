import { type DrawerContentComponentProps, useDrawerStatus } from '@react-navigation/drawer';
import { observer } from 'mobx-react-lite';
import { Fragment, type ReactNode, useMemo } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { AppColors, type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { isFreeAccount } from '../../core/rights/isFreeAccount';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { usePageStyle } from '../../duo/usePageStyle';
import {
  canShowDuoDemonstration,
  openDuoDemonstration,
} from '../../login/demonstration/duoDemonstration';
import { logout } from '../../login/logOut';
import { BadgeHOC } from './BadgeHOC';
import { CampCourseIcon } from './CampCourseIcon';
import { freeMenu, hasWallet, type MenuTarget, menuTargets } from './menuTargets';
import { SalesPatrolPopup } from './SalesPatrolPopup';
import { SideMenu } from './SideMenu';
import { SideTopView } from './SideTopView';

interface MenuItem {
  title: TextKey;
  icon: IconName | ReactNode;
  onPress: () => void;
  hasNews?: boolean;
}

/** The shop's menu. */
export const SidePage = observer(function SidePage({ navigation }: DrawerContentComponentProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const menu = useMemo(() => new SideMenu(navigation), [navigation]);
  const { unreadCustomerServiceMessageCount } = stores.commonStore;

  /** What the shop hasn't, or the user may not open, isn't there. */
  const item = (icon: IconName, target: MenuTarget): MenuItem[] => {
    const { title, right, isOffered } = target;
    const isOpen = isOffered?.() !== false && (!right || stores.commonStore.hasPermission(right));
    return isOpen ? [{ title, icon, onPress: () => menu.open(target) }] : [];
  };

  const shopGroups = (): MenuItem[][] => [
    [
      ...item('shouye-huopin', menuTargets.goodsSetting),
      ...item('nahuogongyingshang', menuTargets.suppliers),
      ...item('danju-xiaopiao', menuTargets.supplierTickets),
      ...item('daiban-liansuo', menuTargets.chain),
      ...item('shouye-jinhuo', menuTargets.getGoods),
      ...item('shouye-maihuo', menuTargets.onlineShop),
      ...item('youhuiquanfafang-xiaofeisongquan', menuTargets.fullReduction),
    ],
    [
      ...item('shoukuan-yue', menuTargets.accounts),
      ...(hasWallet()
        ? [
            {
              title: 'wallet' as const,
              icon: 'gerenzhongxin_qianbao' as const,
              onPress: () => menu.onItemWalletClick(),
            },
          ]
        : []),
      ...item('statements', menuTargets.incomeExpenses),
    ],
    [
      ...item('ke', menuTargets.staff),
      ...item('sale_client_portrait', menuTargets.position),
      ...item('ic_lock', menuTargets.staffAuth),
    ],
    [
      ...(hasMakerPages()
        ? [
            {
              title: 'campCourse' as const,
              icon: <CampCourseIcon width={20} height={20} color={colors.qk_secondaryInfoColor} />,
              onPress: () => menu.onCampBookingClick(),
            },
          ]
        : []),
      ...(canShowDuoDemonstration()
        ? [
            {
              title: 'demonstrationCentre' as const,
              icon: 'kuaijiegongneng-quanbu' as const,
              onPress: openDuoDemonstration,
            },
          ]
        : []),
      {
        title: 'helpCentre',
        icon: 'ic_tips',
        onPress: () => menu.onItemCustomerClick(),
        hasNews: unreadCustomerServiceMessageCount > 0,
      },
      {
        title: 'onlineService',
        icon: 'ic_phone',
        onPress: () => menu.onCustomerServiceClick(),
      },
      ...item('ic_settings', menuTargets.setting),
    ],
  ];
  const isFree = isFreeAccount();
  const groups = (isFree ? [freeMenu.flatMap((entry) => item(...entry))] : shopGroups()).filter(
    ({ length }) => length > 0,
  );

  return (
    <ScrollView style={usePageStyle()} contentContainerStyle={{ paddingBottom: bottom + 12 }}>
      {isFree ? (
        <SideTopView />
      ) : (
        <SideTopView onPress={() => menu.topViewTap()}>
          <TopAction
            icon="ic_switch"
            title={t('switchShop')}
            hint={
              stores.shopManageStore.list.length > 1
                ? { storageKey: 'newFeatureChangeShop1', text: t('switchShopGuide') }
                : undefined
            }
            onPress={() => menu.open(menuTargets.switchShop)}
          />
          <TopAction
            icon="daiban-liansuo"
            title={t('shopManage')}
            onPress={() => menu.open(menuTargets.shopManage)}
          />
          <TopAction icon="ic_scan" title={t('salesPatrol')} onPress={SalesPatrolPopup.show} />
        </SideTopView>
      )}
      {groups.map((items) => (
        <View key={items[0].title} style={styles.group}>
          {items.map((entry, index) => (
            <Fragment key={entry.title}>
              {index > 0 && <SeparatorLine />}
              <MenuRow {...entry} />
            </Fragment>
          ))}
        </View>
      ))}
      <DebouncedTouchable role="button" style={styles.logout} onPress={logout}>
        <Text style={styles.logoutText}>{t('logOutOfAccount')}</Text>
      </DebouncedTouchable>
    </ScrollView>
  );
});

function MenuRow({ title, icon, onPress, hasNews }: MenuItem) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable role="button" style={styles.row} onPress={onPress}>
      <BadgeHOC badgeHidden={!hasNews}>
        {typeof icon === 'string' ? (
          <IconFont name={icon as IconName} size={20} color={colors.qk_secondaryInfoColor} />
        ) : (
          icon
        )}
      </BadgeHOC>
      <Text style={styles.title}>{t(title)}</Text>
      <IconFont name="ic_arrow_10" size={12} color={colors.qk_quaternaryInfoColor} />
    </DebouncedTouchable>
  );
}

interface TopActionProps {
  icon: IconName;
  title: string;
  hint?: { storageKey: string; text: string };
  onPress: () => void;
}

function TopAction({ icon, title, hint, onPress }: TopActionProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isMenuOpen = useDrawerStatus() === 'open';
  const content = (
    <View style={styles.actionContent}>
      <IconFont name={icon} size={22} color={AppColors.white} />
      <Text style={styles.actionTitle}>{title}</Text>
    </View>
  );
  return (
    <TouchableOpacity role="button" style={styles.action} onPress={onPress}>
      {hint ? (
        <FirstTimeHint {...hint} isReady={isMenuOpen}>
          {content}
        </FirstTimeHint>
      ) : (
        content
      )}
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    group: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: { height: 48, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20 },
    title: { ...text.value, flex: 1, marginLeft: 14 },
    action: { flex: 1 },
    actionContent: { alignItems: 'center', gap: 6 },
    actionTitle: {
      ...text.caption,
      paddingHorizontal: 4,
      textAlign: 'center',
      color: AppColors.white,
    },
    logout: {
      height: 48,
      marginTop: 10,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    logoutText: text.link,
  });
}

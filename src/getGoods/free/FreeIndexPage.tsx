import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { scanFromHome } from '../../home/tabBar/scanFromHome';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { openNewTicket } from '../../purchase/ticket/TicketSupplier';
import { BuyingCard } from '../home/BuyingCard';
import { GetGoodsHomeStore } from '../home/GetGoodsHomeStore';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import { AddServiceContent } from './AddServiceContent';

interface Entry {
  icon: IconName;
  title: TextKey;
  open: () => void;
}

/** The first of a free account's own pages: what is new, a new ticket, scanning, and whom to ask. */
export const FreeIndexPage = observer(function FreeIndexPage({
  navigation,
}: Pick<ScreenProps, 'navigation'>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const platform = useSupplierPlatform();
  const [store] = useState(() => new GetGoodsHomeStore(platform));

  useEffect(() => {
    store.loadDays().catch(showError);
  }, [store]);

  useEffect(() => {
    // One thing at a time: what home says by itself comes first.
    if (AppConfig.customerServiceCode && !PopupHost.count().open)
      AddServiceContent.showToNewcomer();
  }, []);

  function addTicket() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.purchase.add)) return;
    openNewTicket(navigation);
  }

  const entries: Entry[] = [
    { icon: 'ic_scan', title: 'scan', open: scanFromHome },
    ...(AppConfig.customerServiceCode
      ? [
          {
            icon: 'getGoods_service',
            title: 'onlineService',
            open: AddServiceContent.show,
          } as const,
        ]
      : []),
  ];

  return (
    <View style={styles.page}>
      <BuyingCard store={store} onPress={() => navigation.navigate('GetGoodsYearScreen')} />
      <View style={styles.entries}>
        {entries.map(({ icon, title, open }) => (
          <Touchable
            key={title}
            style={styles.entry}
            accessibilityRole="button"
            onPress={() => open()}
          >
            <IconFont name={icon} size={20} color={colors.qk_primaryColor} />
            <Text style={styles.title}>{t(title)}</Text>
            <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
          </Touchable>
        ))}
      </View>
      <Touchable
        style={styles.add}
        accessibilityRole="button"
        accessibilityLabel={t('newTicket')}
        onPress={addTicket}
      >
        <FuncIcon name="ic_photo" backgroundColor={colors.qk_primaryColor} viewSize={52} />
      </Touchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1, paddingTop: 12, gap: 12 },
    entries: {
      marginHorizontal: 12,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    entry: {
      height: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
    },
    title: { ...texts(theme).value, flex: 1 },
    add: { position: 'absolute', right: 20, bottom: 60 },
  });
}

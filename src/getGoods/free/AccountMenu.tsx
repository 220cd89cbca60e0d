import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { Popover, type PopoverHandle } from '../../components/popup/Popover';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useDuoLegacyServiceMenu } from '../beside/useDuoLegacyServiceMenu';
import { AccountPicture } from './AccountPicture';
import { askToLeaveAccount } from './leaveFreeAccount';

/** Whose account it is, and the way out of it. */
export const AccountMenu = observer(function AccountMenu() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popover = useRef<PopoverHandle>(null);
  const menu = useDuoLegacyServiceMenu();
  const { visible } = menu;
  const { userName, partialCode, loginName } = stores.userStore.user ?? {};

  // Its page has gone, or another one stands in its place.
  useEffect(() => {
    if (!visible) popover.current?.hide();
  }, [visible]);

  function leave() {
    popover.current?.hide();
    askToLeaveAccount();
  }

  return (
    <Popover
      ref={popover}
      onWillShow={() => {
        menu.request(true);
        return menu.visible;
      }}
      onShown={menu.onShow}
      onHidden={() => {
        menu.request(false);
        menu.onDismiss();
      }}
      renderContent={() => (
        <View style={styles.menu}>
          <View style={styles.person}>
            <AccountPicture size={40} />
            <View style={styles.text}>
              <Text style={styles.name}>{userName}</Text>
              <Text style={styles.code}>{partialCode ?? loginName}</Text>
            </View>
          </View>
          <SeparatorLine />
          <TouchableOpacity style={styles.leave} accessibilityRole="menuitem" onPress={leave}>
            <Text style={styles.leaveText}>{t('logOutOfAccount')}</Text>
          </TouchableOpacity>
        </View>
      )}
    >
      <View accessibilityLabel={t('myAccount')}>
        <AccountPicture size={30} />
      </View>
    </Popover>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    menu: { minWidth: 200 },
    person: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
    text: { gap: 4 },
    name: text.value,
    code: text.note,
    leave: { alignItems: 'center', padding: 14 },
    leaveText: text.link,
  });
}

import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerPicture } from '../CustomerPicture';
import { CustomerPortraitView } from './CustomerPortraitView';
import { createDuoCustomerProfileOwner } from './createDuoCustomerProfileOwner';
import { ProfileCustomer } from './ProfileCustomer';

type Props = ScreenProps<{ custId: number }>;

/** What a customer bought and likes, and the way to the next one. */
export const CustomerProfileForSaasScreen = (props: Props) => (
  <Profile key={props.route.params.custId} {...props} />
);

const Profile = observer(function Profile({ navigation, route }: Props) {
  const [custId, setCustId] = useState(route.params.custId);
  const who = useMemo(() => new ProfileCustomer(custId), [custId]);
  const activity = useDuoNewbieActivity();
  const owner = useMemo(() => createDuoCustomerProfileOwner(activity), [activity]);

  function change() {
    navigation.push('CustomerSelection', {
      type: 'customer',
      emptyHidden: true,
      itemSelectedHandler: owner.beginSelection((customer) => customer && setCustId(customer.id)),
    });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('customerProfile')}
        navigationRightItem={t('changeCustomer')}
        onRightClickHandler={change}
      />
      <DuoContentSafeAreaView>
        <CustomerPortraitView
          key={custId}
          custId={custId}
          readMore={() => who.load()}
          onOpenTaste={() => navigation.push('CustomerProfileScreen', { custId })}
        >
          <BaseInformation who={who} />
        </CustomerPortraitView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

const BaseInformation = observer(function BaseInformation({ who }: { who: ProfileCustomer }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  useEffect(() => who.addObs(), [who]);
  if (!who.customer) return null;
  return (
    <View style={styles.card}>
      <CustomerPicture customer={who.customer} />
      <View style={styles.lines}>
        <Text style={styles.name}>{who.customer.userName}</Text>
        <Text style={styles.mobile}>{who.mobile}</Text>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      padding: 14,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    lines: { flex: 1, gap: 8 },
    name: text.title,
    mobile: { ...text.body, color: colors.qk_primaryColor },
  });
}

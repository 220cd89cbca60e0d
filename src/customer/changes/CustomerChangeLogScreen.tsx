import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { PlainListStore } from '../../components/list/PlainListStore';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { operation, type Rows } from '../../net/operation';

interface Entry {
  id: number;
  createdDate: string;
  /** What kind of change it was, in the server's words. */
  bizType: string;
  changes: { field: string; caption: string; old: string; new: string }[];
  /** Nobody of the shop did what the customer does on his phone. */
  vxCaption: { createdBy?: string; shopId?: string };
}

const fetchCustomerChangeLogList = operation<Rows<Entry>>('vx-rofa-changeLog-listByCust');

const { SYNC_CUSTOMER, CHANGE_VIP_BIND, SAVE_LABEL_CUSTOMER } = EventTypes;
const CHANGES = [SYNC_CUSTOMER, CHANGE_VIP_BIND, SAVE_LABEL_CUSTOMER];

/** Who changed what of a customer, the latest first. */
export function CustomerChangeLogScreen({ route }: ScreenProps<{ custId: number | string }>) {
  const { custId } = route.params;
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('customerChangeLog')} />
      <DuoContentSafeAreaView>
        {/* Another customer in the same pane has a list of his own. */}
        <ChangeLog key={custId} custId={custId} />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function ChangeLog({ custId }: { custId: number | string }) {
  const [store] = useState(
    () =>
      new PlainListStore<Entry>((params) =>
        fetchCustomerChangeLogList({ ...params, jsonParam: { custId } }),
      ),
  );
  // His file stands beside it on a wide screen.
  useEffect(() => EventBus.on(CHANGES, () => store.reload().catch(() => undefined)), [store]);
  return (
    <PagedList
      store={store}
      estimatedItemSize={120}
      ItemSeparatorComponent={Gap}
      renderItem={({ item }) => <ChangeCard entry={item} />}
    />
  );
}

const Gap = () => <SeparatorLine height={10} transparent />;
const NOTHING = '--';

function ChangeCard({ entry }: { entry: Entry }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { vxCaption, createdDate, bizType, changes } = entry;
  return (
    <View style={styles.card}>
      <View style={styles.line}>
        <Text style={styles.staff} numberOfLines={1}>
          {vxCaption.createdBy || t('customer')}
        </Text>
        <Text style={styles.shop} numberOfLines={1}>
          {vxCaption.shopId}
        </Text>
      </View>
      <View style={styles.line}>
        <Text style={styles.time}>{DateUtl.dateTimeText(createdDate)}</Text>
        <Text style={styles.tag} numberOfLines={1}>
          {bizType}
        </Text>
      </View>
      <SeparatorLine />
      {changes.map(({ field, caption, old, new: now }) => (
        <View key={field} style={styles.change}>
          <Text style={styles.caption}>{caption}</Text>
          <Text style={styles.value}>{old || NOTHING}</Text>
          <Text style={styles.arrow}>→</Text>
          <Text style={styles.value}>{now || NOTHING}</Text>
        </View>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: { padding: 14, gap: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
    staff: { ...text.heading, maxWidth: '60%' },
    shop: { ...text.caption, maxWidth: '35%' },
    time: { ...text.caption, maxWidth: '60%' },
    tag: { ...text.tag, maxWidth: 100 },
    change: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    caption: { ...text.value, fontWeight: '500' },
    value: { ...text.value, fontWeight: '600', flexShrink: 1 },
    arrow: { ...text.value, color: colors.qk_tertiaryInfoColor },
  });
}

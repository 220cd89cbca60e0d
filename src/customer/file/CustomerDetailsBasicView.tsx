import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CustomerDetailsStore } from './CustomerDetailsStore';

interface Props {
  store: CustomerDetailsStore;
  navigation: ScreenProps['navigation'];
  disabledEdit?: boolean;
  /** Unset for who may only read. */
  onEdit?: () => void;
}

/** What is known of a customer besides figures. */
export const CustomerDetailsBasicView = observer(function CustomerDetailsBasicView(props: Props) {
  const { store, navigation, disabledEdit, onEdit } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { custId, custItem, familyList, latestFollowUpDate } = store;

  useEffect(() => {
    store.loadLatestFollowUp();
    store.loadFamilyList();
    EventBus.on(EventTypes.SYNC_FAMILY_MEMBER, store.loadFamilyList);
    const stopFollowing = navigation.addListener('focus', store.loadLatestFollowUp);
    return () => {
      EventBus.off(EventTypes.SYNC_FAMILY_MEMBER, store.loadFamilyList);
      stopFollowing();
    };
  }, [store, navigation]);

  return (
    <ScrollView contentContainerStyle={styles.cards}>
      <CustomerDetailsBasicCard title={t('basicInformation')} onEdit={onEdit}>
        <View style={styles.grid}>
          {store.basicInfo.map(({ title, val }) => (
            <Value key={title} title={title} val={val} />
          ))}
          <Value isWide title={t('address')} val={custItem?.address?.detailAddr} />
          <Value isWide title={t('remark')} val={custItem?.userCust.rem} />
        </View>
      </CustomerDetailsBasicCard>
      <CustomerDetailsBasicCard title={t('consumptionInfo')}>
        <Value isWide title={t('latestConsumptionDate')} val={store.lastPurchase} />
      </CustomerDetailsBasicCard>
      <CustomerDetailsBasicCard
        title={t('followUpRecords')}
        note={
          latestFollowUpDate && captioned(t('lastFollowUp'), DateUtl.dateText(latestFollowUpDate))
        }
        onPress={() => navigation.navigate('FollowUpListScreen', { custId, disabledEdit })}
      />
      <FirstTimeHint
        storageKey="newFeatureFamilyMember"
        text={t('familyGuide')}
        isReady={Boolean(custItem)}
      >
        <CustomerDetailsBasicCard
          title={t('familyInformation')}
          onPress={() => navigation.navigate('FamilyListScreen', { custId, disabledEdit })}
        >
          {familyList.length ? (
            <View style={styles.grid}>
              {familyList.map(({ id, name, relation }) => (
                <Value key={id} title={relation || t('personName')} val={name} />
              ))}
            </View>
          ) : null}
        </CustomerDetailsBasicCard>
      </FirstTimeHint>
    </ScrollView>
  );
});

interface CardProps {
  title: string;
  note?: string;
  onEdit?: () => void;
  onPress?: () => void;
  children?: ReactNode;
}

export function CustomerDetailsBasicCard({ title, note, onEdit, onPress, children }: CardProps) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const content = (
    <>
      <View style={styles.head}>
        <Text style={styles.heading}>{title}</Text>
        <Text style={styles.note}>{note}</Text>
        {onEdit ? (
          <Touchable hitSlop={10} accessibilityRole="button" onPress={onEdit}>
            <Text style={styles.link}>{t('edit')}</Text>
          </Touchable>
        ) : null}
        {onPress ? (
          <IconFont name="ic_arrow_10" size={12} color={theme.colors.qk_quaternaryInfoColor} />
        ) : null}
      </View>
      {children ? <View style={styles.content}>{children}</View> : null}
    </>
  );
  if (!onPress) return <View style={styles.card}>{content}</View>;
  return (
    <Touchable style={styles.card} accessibilityRole="button" onPress={onPress}>
      {content}
    </Touchable>
  );
}

function Value({ title, val, isWide }: { title: string; val?: string; isWide?: boolean }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Text style={[styles.value, isWide && styles.wide]}>
      <Text style={styles.note}>{`${title}: `}</Text>
      {val || '-'}
    </Text>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cards: { padding: 10, gap: 10 },
    card: {
      borderRadius: 8,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { height: 50, flexDirection: 'row', alignItems: 'center', gap: 10 },
    heading: { ...text.heading, flex: 1 },
    note: text.note,
    link: text.link,
    content: { paddingBottom: 12 },
    grid: { flexDirection: 'row', flexWrap: 'wrap' },
    value: { ...text.body, width: '50%', paddingVertical: 6, paddingRight: 8 },
    wide: { width: '100%' },
  });
}

import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { PersonPicture } from '../../customer/PersonPicture';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Params as Fields } from '../../net/NetClient';
import { inShop } from '../shops/inShop';
import { StaffAttendanceListStore } from './attendanceStores';
import type { Attendee } from './attendanceSvc';

interface Params {
  shopId: number;
  /** Absent for the shop in which one works. */
  shopName?: string;
  /** The page below lists them as well. */
  onChanged?: () => Promise<unknown>;
}

/** Everybody who signs in at a shop: linked to the staff, given a remark, or taken off. */
export function StaffAttendanceListScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { shopId, shopName, onChanged } = route.params;
  const [store] = useState(() => new StaffAttendanceListStore(shopId));
  const mayEdit = PermissionSvc.hasPermission(Features.staff.edit);

  async function save(person: Attendee, fields: Fields) {
    await withLoading(() => store.onSaveEmployee({ id: person.id, ...fields }));
    await loadInBackground(() => Promise.all([store.reload(), onChanged?.()]));
  }

  const change = (person: Attendee, fields: Fields) => save(person, fields).catch(showError);

  function edit(person: Attendee) {
    const deeds = [
      {
        title: t('remark'),
        run: () =>
          PromptInputDialog.show({
            title: t('remark'),
            defaultText: person.rem,
            noDismissWhenCheckFail: true,
            onConfirm: (rem) => save(person, { rem }),
          }),
      },
      {
        title: t('linkToStaff'),
        run: () =>
          navigation.navigate('StaffSelectionScreen', {
            title: t('staff'),
            shopId: store.shopId,
            selectHandler: ({ id }: StaffItem) => change(person, { staffId: id }),
          }),
      },
      { title: t('takeOffList'), run: () => change(person, { flag: 0 }) },
    ];
    const options = deeds.map(({ title }) => title);
    ActionSheet.showActionSheetWithOptions({ title: person.nickName, options }, (index) =>
      deeds[index].run(),
    );
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={inShop(t('attendancePeople'), shopName)} />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          estimatedItemSize={72}
          renderItem={({ item }) => (
            <StaffAttendanceCell item={item} onEdit={mayEdit ? edit : undefined} />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

interface CellProps {
  item: Attendee;
  onEdit?: (item: Attendee) => void;
}

export function StaffAttendanceCell({ item, onEdit }: CellProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { avatarUrl, nickName, rem, createdDate, staffName } = item;
  return (
    <View style={styles.row}>
      <PersonPicture name={nickName} uri={avatarUrl} size={48} />
      <View style={styles.texts}>
        <Touchable
          style={styles.name}
          hitSlop={10}
          accessibilityRole="button"
          disabled={!onEdit}
          onPress={() => onEdit?.(item)}
        >
          <Text style={styles.nickName} numberOfLines={1}>
            {nickName}
          </Text>
          {rem ? <Text style={styles.note}>{`(${rem})`}</Text> : null}
          {onEdit ? <IconFont name="danju-bianji" size={16} color="#8C8C8C" /> : null}
        </Touchable>
        <Text style={styles.note}>
          {[
            captioned(t('createTime'), DateUtl.dateText(createdDate)),
            staffName && captioned(t('staff'), staffName),
          ]
            .filter(Boolean)
            .join('  ')}
        </Text>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 20,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 6 },
    name: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    nickName: { ...text.name, flexShrink: 1, color: colors.qk_primaryInfoColor },
    note: { ...text.note, color: colors.qk_tertiaryInfoColor },
  });
}

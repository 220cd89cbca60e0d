import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { PersonRow } from '../../components/picker/PersonRow';
import { stores } from '../../core/stores';

interface Member {
  id?: number;
  userName: string;
  mobile?: string;
}

interface Props<Staff extends Member> {
  staffs: readonly Staff[];
  /** What was searched for; it stands out. */
  keyword: string;
  /** Given where several can be chosen. */
  chosen?: readonly Member[];
  onPress: (staff: Staff) => void;
  /** Why there is nobody. */
  emptiness?: ReactElement | null;
}

/** The staff from whom somebody is chosen. */
export const StaffList = observer(function StaffList(props: Props<Member>) {
  const { staffs, keyword, chosen, onPress, emptiness = <EmptyView /> } = props;
  const showsPhones = !stores.commonStore.enableAuthWithoutMobile;
  return (
    <View style={styles.list}>
      <RefreshableList
        data={staffs}
        extraData={chosen ?? keyword}
        estimatedItemSize={60}
        keyExtractor={({ id }) => String(id)}
        ItemSeparatorComponent={SeparatorLine}
        ListEmptyComponent={emptiness}
        headFreshEnable={false}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item }: { item: Member }) => (
          <PersonRow
            name={item.userName}
            description={showsPhones ? item.mobile : undefined}
            keyword={keyword}
            isChecked={chosen?.some(({ id }) => id === item.id)}
            onPress={() => onPress(item)}
          />
        )}
      />
    </View>
  );
}) as <Staff extends Member>(props: Props<Staff>) => ReactElement;

const styles = StyleSheet.create({ list: { flex: 1 } });

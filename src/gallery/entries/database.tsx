import { useEffect, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { DbSyncCore } from '../../db/DbSyncCore';
import { GoodsSvc } from '../../db/GoodsSvc';
import type { LoginRecord } from '../../net/LoginRecord';
import { NetClient } from '../../net/NetClient';
import { UserStore } from '../../net/UserStore';

const address = new URLSearchParams(globalThis.location?.search);

/** As a start does it, for the login that the address brings as "&user=" with a JSON record. */
async function start(onSynced: (state: string) => void) {
  const user: LoginRecord = JSON.parse(address.get('user') ?? 'null');
  if (!user) return onSynced('没有登录');
  NetClient.setBaseUrl(globalThis.location.origin);
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  stores.commonStore.setUnitId(user.unitId);
  await stores.userStore.saveUser(user);
  await DbSyncCore.configureDB();
  onSynced('正在同步');
  const failure = await DbSyncCore.syncData().catch((error: Error) => error.message);
  onSynced(failure ?? '已同步');
}

async function search(text: string) {
  const scanned = await GoodsSvc.fetchGoodsItemWithBarcode(text);
  if (scanned) return [`${scanned.name} ${scanned.colorName} ${scanned.sizeName}`];
  const styles = await GoodsSvc.fetchSPUGoodsItemsWithParams({ filterStr: text, limit: 20 });
  return styles.map((item) => `${item.code} ${item.name}`);
}

export default function Database() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [state, setState] = useState('正在打开');
  const [found, setFound] = useState<string[]>([]);

  useEffect(() => {
    start(setState).catch((error: Error) => setState(error.message));
  }, []);

  const handleChange = (text: string) => {
    search(text).then(setFound, (error: Error) => setFound([error.message]));
  };

  return (
    <View style={styles.page}>
      <Text style={styles.text}>{state}</Text>
      <TextInput style={styles.input} placeholder="名称、拼音或条码" onChangeText={handleChange} />
      {found.map((name) => (
        <Text key={name} style={styles.text} testID="found">
          {name}
        </Text>
      ))}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { padding: 16, gap: 12 },
    text: { fontSize: 15, color: colors.qk_primaryInfoColor },
    input: { height: 40, fontSize: 15, color: colors.qk_primaryInfoColor },
  });
}

/*
 * Opens the demo shop's database and searches its goods as the user types. Progress and failure of
 * the opening are written to the state line, while search results go to the list under the input.
 * Searches pass through one NewestRequest before they reach that list.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { GoodsSvc } from '../../db/GoodsSvc';
import { openDemoShop } from '../openDemoShop';

/**
 * A barcode match wins: it returns a single line with name, colour and size, and the second query
 * is not run. Otherwise the text filters styles, with a limit of 20.
 */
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
  // Held in state so that successive searches share one object; a new one per render would know
  // nothing of the searches before it.
  const [searches] = useState(() => new NewestRequest());

  // The empty dependency list opens the shop once per mount. The setter doubles as the progress
  // callback, and an error message takes the place of the last progress text.
  useEffect(() => {
    openDemoShop(setState).catch((error: Error) => setState(error.message));
  }, []);

  // Runs on each change of text, without a delay. A failed search shows its message as the sole
  // result.
  const handleChange = (text: string) => {
    searches.apply(search(text), setFound).catch((error: Error) => setFound([error.message]));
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

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    page: { padding: 16, gap: 12 },
    text: text.value,
    input: { ...text.value, height: 40 },
  });
}

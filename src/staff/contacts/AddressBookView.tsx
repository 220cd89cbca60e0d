import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { SectionList, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { Tick } from '../../components/icons/Tick';
import { EmptyView } from '../../components/list/EmptyView';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { searchFor } from '../../core/texts/searchable';
import { TextUtl } from '../../core/texts/TextUtl';
import { contacts } from '../../platform/contacts';
import { type ContactItem, type ContactSection, convertContacts } from './contactSections';
import { LetterChooseView } from './LetterChooseView';

interface Props {
  type?: 'radio' | 'multiple';
  selectedHandler: (chosen: ContactItem[]) => void;
  /** What stands beside somebody who can't be chosen. */
  noteOf?: (person: ContactItem) => string | undefined;
}

const HEADER_HEIGHT = 25;
const ROW_HEIGHT = 44;

const matches = ({ title, phone }: ContactItem, text: string) =>
  searchFor(text)(title, phone) || Boolean(TextUtl.pyMatchFunc(title, text));

function found(sections: ContactSection[], text: string) {
  if (!text) return sections;
  return sections
    .map(({ key, data }) => ({ key, data: data.filter((item) => matches(item, text)) }))
    .filter(({ data }) => data.length);
}

/** Known heights: the list can jump to a letter that it has never drawn. */
function layoutOf(sections: ContactSection[] | null, index: number) {
  let offset = 0;
  let at = 0;
  for (const { data } of sections ?? []) {
    // Each section has its heading, its rows and an empty end.
    const last = at + data.length + 1;
    if (index <= last) {
      const row = index - at;
      const length = row === 0 ? HEADER_HEIGHT : row > data.length ? 0 : ROW_HEIGHT;
      const above = row === 0 ? 0 : HEADER_HEIGHT + (row - 1) * ROW_HEIGHT;
      return { index, length, offset: offset + above };
    }
    at = last + 1;
    offset += HEADER_HEIGHT + data.length * ROW_HEIGHT;
  }
  return { index, length: 0, offset };
}

/** The people in the phone's address book, to choose one or several. */
export const AddressBookView = observer(function AddressBookView({
  type = 'radio',
  selectedHandler,
  noteOf,
}: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const list = useRef<SectionList<ContactItem, ContactSection>>(null);
  const [all, setAll] = useState<ContactSection[]>();
  const [text, setText] = useState('');
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set());
  const sections = found(all ?? [], text);
  const choosable = sections.flatMap(({ data }) => data).filter((item) => !noteOf?.(item));
  const hasAll = choosable.every(({ key }) => chosen.has(key));

  useEffect(() => {
    contacts.load().then((people) => setAll(convertContacts(people)), showError);
  }, []);

  function press(item: ContactItem) {
    if (type === 'radio') return selectedHandler([item]);
    const keys = new Set(chosen);
    if (!keys.delete(item.key)) keys.add(item.key);
    choose(keys);
  }

  function choose(keys: ReadonlySet<string>) {
    setChosen(keys);
    const isChosen = (item: ContactItem) => keys.has(item.key) && !noteOf?.(item);
    selectedHandler((all ?? []).flatMap(({ data }) => data.filter(isChosen)));
  }

  /** Of those who are shown: what a search leaves out stays as it is. */
  function selectAll(flag: boolean) {
    const keys = new Set(chosen);
    for (const { key } of choosable) flag ? keys.add(key) : keys.delete(key);
    choose(keys);
  }

  function jumpTo(sectionIndex: number) {
    list.current?.scrollToLocation({ sectionIndex, itemIndex: 1, viewPosition: 0.5 });
  }

  return (
    <View style={styles.page}>
      <SearchView hint={t('search')} onTextChange={setText} />
      {type === 'multiple' && choosable.length ? (
        <TouchableOpacity role="checkbox" aria-checked={hasAll} onPress={() => selectAll(!hasAll)}>
          <ListViewTextArrowCell
            style={styles.row}
            title={t('selectAll')}
            arrowHidden
            tapEnable={false}
            accessoryView={<Tick isOn={hasAll} />}
          />
        </TouchableOpacity>
      ) : null}
      <View style={styles.page}>
        <SectionList
          ref={list}
          sections={sections}
          keyExtractor={({ key }) => key}
          stickySectionHeadersEnabled
          keyboardShouldPersistTaps="handled"
          getItemLayout={layoutOf}
          ListEmptyComponent={all ? <EmptyView /> : null}
          renderSectionHeader={({ section }) => <Text style={styles.letter}>{section.key}</Text>}
          extraData={noteOf}
          renderItem={({ item }) => {
            const note = noteOf?.(item);
            return (
              <TouchableOpacity disabled={Boolean(note)} onPress={() => press(item)}>
                <ListViewTextArrowCell
                  style={styles.row}
                  title={item.title}
                  value={item.phone}
                  arrowHidden
                  tapEnable={false}
                  accessoryView={
                    type === 'multiple' ? (
                      <View style={styles.mark}>
                        <Text style={styles.note}>{note ?? item.phone}</Text>
                        <Tick
                          isOn={Boolean(note) || chosen.has(item.key)}
                          isFixed={Boolean(note)}
                        />
                      </View>
                    ) : undefined
                  }
                />
              </TouchableOpacity>
            );
          }}
        />
        <LetterChooseView letters={sections.map(({ key }) => key)} onChoose={jumpTo} />
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1 },
    letter: {
      ...texts(theme).note,
      height: HEADER_HEIGHT,
      lineHeight: HEADER_HEIGHT,
      paddingHorizontal: 16,
      color: colors.qk_tertiaryInfoColor,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    row: { height: ROW_HEIGHT, paddingRight: 36 },
    mark: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    note: texts(theme).note,
  });
}

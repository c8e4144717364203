/*
 * Lists results of mixed kinds in one list that draws its rows as they are needed. The type of an
 * item decides both its key and its row, and the search text is of use to the message rows alone.
 * The list header joins the caller's header with the notice for a failed or empty search, so that
 * both scroll with the results.
 */
import { LegendList } from '@legendapp/list/react-native';
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';
import { Palette } from '../../ui/tokens/Palette';
import { NoResults } from '../NoResults';
import type { SearchResultItem } from '../SearchResultItem';
import { ContactRow } from './ContactRow';
import { ConversationRow } from './ConversationRow';
import { CompanyRow, ParticipantRow } from './CustomerRows';
import { FileRow } from './FileRow';
import { LabelRow } from './LabelRow';
import { MemberRow } from './MemberRow';
import { MessageRow } from './MessageRow';

interface SearchResultsProps {
  results: readonly SearchResultItem[];
  /** It is highlighted in the messages. */
  searchText: string;
  navigation: ScreenNavigation;
  header?: ReactElement;
  /** Repeats the search, if it has failed. What the phone has found by itself is listed all the same. */
  retry: (() => void) | undefined;
  tryDifferentSearch: () => void;
}

export function SearchResults(props: SearchResultsProps) {
  const { results, searchText, navigation, header, retry, tryDifferentSearch } = props;
  // The rows depend on the search text as well as on the data, so it is passed as extraData;
  // otherwise rows already drawn could keep the highlighting of a former text. The notice depends
  // on two conditions: with three results and a failed search, it appears above the three rows.
  return (
    <LegendList
      data={results}
      extraData={searchText}
      keyExtractor={keyOf}
      renderItem={({ item }) => <Row item={item} searchText={searchText} navigation={navigation} />}
      // In a view, which is as wide as the list also in the browser.
      ListHeaderComponent={
        <View>
          {header}
          {(retry || results.length === 0) && <NoResults onPress={tryDifferentSearch} retry={retry} />}
        </View>
      }
      estimatedItemSize={72}
      {...pressedBesideKeyboard}
      style={styles.list}
    />
  );
}

/**
 * Ids of different kinds may coincide, so the type is part of the key: a member and a label with
 * the id "7" become "member 7" and "label 7". The archive id tells messages of one conversation
 * apart.
 */
function keyOf(item: SearchResultItem): string {
  return `${item.type} ${item.type === 'message' ? item.value.archive_id : idOf(item)}`;
}

/**
 * A file goes by the message that holds it and a contact by its key; the other kinds have an id. A
 * missing value becomes an empty string.
 */
function idOf({ type, value }: Exclude<SearchResultItem, { type: 'message' }>): string {
  return (type === 'file' ? value.archiveId : type === 'contact' ? value.key : value.id) ?? '';
}

interface RowProps extends Pick<SearchResultsProps, 'searchText' | 'navigation'> {
  item: SearchResultItem;
}

/** Each kind of result has a row of its own. */
function Row({ item, searchText, navigation }: RowProps) {
  // There is no default, so a new kind of result shows nothing until it gets a case here.
  switch (item.type) {
    case 'member':
      return <MemberRow searchData={item} navigation={navigation} />;
    case 'participant':
      return <ParticipantRow searchData={item} />;
    case 'company':
      return <CompanyRow searchData={item} />;
    case 'contact':
      return <ContactRow searchData={item} navigation={navigation} />;
    case 'label':
      return <LabelRow searchData={item} navigation={navigation} />;
    case 'conversation':
      // The function is passed without its object, so navigate has to work when called on its own.
      return <ConversationRow searchData={item} navigate={navigation.navigate} />;
    case 'message':
      return <MessageRow searchData={item} searchText={searchText} />;
    case 'file':
      return <FileRow searchData={item} />;
  }
}

const styles = StyleSheet.create({ list: { flex: 1, backgroundColor: Palette.White } });

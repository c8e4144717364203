/*
 * Turns an HTML string into native views and texts. The parsed tree goes through `Blocks`, which
 * stacks block elements and pictures as rows and calls itself for the children of a block. The
 * inline nodes between them are gathered and go to `Inline`, within one `Text`. Block styles are
 * passed down and add up on the way, while inline styles come from nesting one text in another.
 */
import { parseDocument } from 'htmlparser2';
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { Image, type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { FACES } from '../tokens/typeface';
import { LinkText } from './LinkText';

interface HtmlTextProps {
  html: string;
  style?: StyleProp<TextStyle>;
  onLinkPress: (url: string) => void;
}

/** Renders the HTML of the service's notices: paragraphs, lists, emphasis, links and pictures. */
export function HtmlText({ html, style, onLinkPress }: HtmlTextProps) {
  const nodes = useMemo(() => parseDocument(html).children, [html]);
  return <Blocks nodes={nodes} style={style} onLinkPress={onLinkPress} />;
}

/**
 * Taken from what the parser returns, so that both types follow it.
 */
type Node = ReturnType<typeof parseDocument>['children'][number];
type Element = Extract<Node, { attribs: object }>;

const isElement = (node: object): node is Element => 'attribs' in node;
const textOf = (node: Node) => (node.type === 'text' && 'data' in node ? node.data : undefined);

type NodesProps = Omit<HtmlTextProps, 'html'> & { nodes: Node[] };

/**
 * An empty entry counts, too: its key alone makes `isBlock` give the element a row of its own.
 */
const blockLooks: Record<string, TextStyle> = {
  p: {},
  div: {},
  ul: {},
  ol: {},
  li: {},
  blockquote: {},
  table: {},
  tbody: {},
  tr: {},
  h1: { fontFamily: FACES.DemiBold, fontSize: 24 },
  h2: { fontFamily: FACES.DemiBold, fontSize: 20 },
  h3: { fontFamily: FACES.DemiBold, fontSize: 18 },
  h4: { fontFamily: FACES.DemiBold },
  h5: { fontFamily: FACES.DemiBold },
  h6: { fontFamily: FACES.DemiBold },
};

const inlineLooks: Record<string, TextStyle> = {
  b: { fontFamily: FACES.DemiBold },
  strong: { fontFamily: FACES.DemiBold },
  i: { fontStyle: 'italic' },
  em: { fontStyle: 'italic' },
  u: { textDecorationLine: 'underline' },
  s: { textDecorationLine: 'line-through' },
};

const leftOut = ['script', 'style', 'head', 'title'];
/** Security: other kinds of links could run scripts. */
const openable = /^(https?|mailto|tel|kalvora):/i;

/** Nodes one below the other: blocks and pictures by themselves, and the inline nodes between them as one text. */
function Blocks({ nodes, style, onLinkPress }: NodesProps) {
  const rows: ReactNode[] = [];
  let line: Node[] = [];
  const endLine = () => {
    // Whitespace between two blocks, such as a line break in the source, would otherwise become an
    // empty row with a gap around it.
    if (line.some((node) => isElement(node) || textOf(node)?.trim())) {
      rows.push(
        <Text key={rows.length} style={style}>
          <Inline nodes={line} onLinkPress={onLinkPress} />
        </Text>,
      );
    }
    line = [];
  };

  for (const node of nodes) {
    if (!isElement(node) || !isBlock(node)) {
      line.push(node);
      continue;
    }
    endLine();
    if (node.name === 'img') {
      rows.push(<HtmlPicture key={rows.length} src={node.attribs.src} alt={node.attribs.alt} />);
      continue;
    }
    // Later styles win, so an `h1` inside a `blockquote` keeps the style from outside and replaces
    // only font and size.
    const content = (
      <Blocks nodes={node.children} style={[style, blockLooks[node.name]]} onLinkPress={onLinkPress} />
    );
    rows.push(
      <View key={rows.length} style={node.name === 'li' && styles.entry}>
        {node.name === 'li' && <Text style={style}>{markOf(node)}</Text>}
        <View style={node.name === 'li' && styles.entryText}>{content}</View>
      </View>,
    );
  }
  // Inline nodes after the last block are still waiting in `line`.
  endLine();
  return <View style={styles.rows}>{rows}</View>;
}

/** Elements with a picture or block in them count as blocks, too, since a text can't contain those. */
function isBlock(node: Element): boolean {
  // Looks all the way down: a `span` around a `b` around an `img` is a block.
  return (
    node.name === 'img' ||
    node.name in blockLooks ||
    node.children.some((child) => isElement(child) && isBlock(child))
  );
}

function markOf(entry: Element): string {
  const list = entry.parent;
  if (!list || !isElement(list) || list.name !== 'ol') {
    return '•';
  }
  // Counts only the `li` elements, since whitespace between them is a node as well: the second
  // entry gets "2." even where it is the fourth child.
  return `${list.children.filter((child) => isElement(child) && child.name === 'li').indexOf(entry) + 1}.`;
}

function Inline({ nodes, onLinkPress }: Omit<NodesProps, 'style'>) {
  return nodes.map((node, index) => {
    if (!isElement(node)) {
      // As in a browser, line breaks and runs of spaces in the source become one space. A comment
      // has no text and yields nothing.
      return textOf(node)?.replace(/\s+/g, ' ');
    }
    if (leftOut.includes(node.name)) {
      return null;
    }
    const key = `${node.name}${index}`;
    const content = <Inline key={key} nodes={node.children} onLinkPress={onLinkPress} />;
    const { href } = node.attribs;
    if (node.name === 'br') {
      return '\n';
    }
    // A link that doesn't match falls through, and its content is shown without being a link.
    if (node.name === 'a' && href && openable.test(href)) {
      return (
        <LinkText key={key} url={href} onPress={onLinkPress}>
          {content}
        </LinkText>
      );
    }
    const look = inlineLooks[node.name];
    return look ? (
      <Text key={key} style={look}>
        {content}
      </Text>
    ) : (
      content
    );
  });
}

/** A picture in its natural size, or smaller if the text is narrower. */
function HtmlPicture({ src, alt }: { src?: string; alt?: string }) {
  const [size, setSize] = useState<{ width: number; height: number }>();
  const isPicture = src !== undefined && /^(https?:|data:image)/i.test(src);

  useEffect(() => {
    if (isPicture) {
      // Nothing is drawn until the size is known, and a failure leaves only a warning.
      Image.getSize(
        src,
        (width, height) => setSize({ width, height }),
        (error) => console.warn("A notice's picture can't be loaded", error),
      );
    }
  }, [src, isPicture]);

  if (!isPicture || !size) {
    return null;
  }
  // For a picture of 600 by 300 in a text 300 wide, `maxWidth` narrows the outer view to 300, and
  // the ratio of 2 gives a height of 150.
  const { width, height } = size;
  // Two views: in one with all these styles, phones would keep the height of the full width when the text is narrower.
  return (
    <View style={{ width, maxWidth: '100%' }}>
      <Image
        source={{ uri: src }}
        accessibilityLabel={alt}
        style={{ width: '100%', aspectRatio: width / height }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { gap: 8 },
  entry: { flexDirection: 'row', gap: 8 },
  entryText: { flex: 1 },
});

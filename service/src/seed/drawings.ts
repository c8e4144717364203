/** Pictures are drawn rather than stored; clients get them as bitmaps. */
const skins = ['#f3d1b6', '#e0ac86', '#c68660', '#8d5a3c', '#6a4029'];
/**
 * Six colours, while `portrait` moves five places per seed. As 5 and 6 share no factor,
 * consecutive seeds reach all six; with a length divisible by 5, seeds would see only a fifth of
 * the list.
 */
const hairs = ['#2c2320', '#5b3a26', '#a8743c', '#d9b46a', '#8a8a8a', '#b5462f'];
const shirts = ['#355c7d', '#6c5b7b', '#2f6f62', '#b5544a', '#c98a2b', '#41455f'];
const walls = ['#e8e2d6', '#d5e3e6', '#e7d7d2', '#dfe6d0', '#e3dcec', '#f0e4c5'];

/**
 * Wraps around the list, so a seed may be larger than it: with five colours, seed 22 gives index
 * 2. The seed has to be a whole number of at least 0 and the list must not be empty, since
 * otherwise the lookup yields undefined and the `!` hides that from the compiler.
 */
const pick = (from: string[], seed: number) => from[seed % from.length]!;

/**
 * Makes one unit of the drawing equal one pixel, because the view box repeats the width and
 * height. The namespace is needed for the text to be read as an SVG image of its own, and the font
 * set on the root is inherited by each text element. `content` goes in as it is, so characters
 * such as & or < in a caption must already be written as entities.
 */
const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" font-family="sans-serif">${content}</svg>`;

/**
 * Depends on nothing but the seed, so the same seed gives the same face each time and no picture
 * has to be kept. The choices repeat with periods of 3, 5 and 6, so seeds 30 apart, such as 4 and
 * 34, draw identical portraits.
 */
export function portrait(seed: number): string {
  // The factor and offset keep the colours from all advancing together. Seed 7 gives 22 here, thus
  // skin index 2, and 37 for the hair, thus hair index 1.
  const skin = pick(skins, seed * 3 + 1);
  const hair = pick(hairs, seed * 5 + 2);
  // True for two seeds out of three; 0, 3 and 6 get short hair.
  const isLong = seed % 3 !== 0;
  const hasGlasses = seed % 5 === 0;
  // SVG paints in the order of the markup, so the order of the shapes matters: long hair comes
  // before shirt, neck and face to lie behind them, while the fringe, eyes and glasses follow the
  // face to stay visible.
  return svg(
    384,
    384,
    `<rect width="384" height="384" fill="${pick(walls, seed)}"/>
     ${isLong ? `<rect x="104" y="120" width="176" height="200" rx="80" fill="${hair}"/>` : ''}
     <path d="M40 384c0-90 70-120 152-120s152 30 152 120z" fill="${pick(shirts, seed * 7)}"/>
     <rect x="160" y="220" width="64" height="76" rx="30" fill="${skin}"/>
     <ellipse cx="192" cy="170" rx="70" ry="86" fill="${skin}"/>
     <path d="M118 170c-6-70 34-104 76-104s80 34 74 104c-16-44-40-58-74-60-36 2-62 18-76 60z" fill="${hair}"/>
     <g fill="#2b2320"><circle cx="166" cy="176" r="7"/><circle cx="218" cy="176" r="7"/></g>
     ${hasGlasses ? '<g fill="none" stroke="#2b2320" stroke-width="5"><circle cx="166" cy="176" r="21"/><circle cx="218" cy="176" r="21"/><path d="M187 176h10"/></g>' : ''}
     <path d="M164 212q28 24 56 0" fill="none" stroke="#7c3a2d" stroke-width="6" stroke-linecap="round"/>`,
  );
}

/**
 * The keys are the names that groups.ts passes to `show`, so both must be changed together. The
 * values are built once, when the module loads, and hold SVG text although the names end in .png.
 * A name that is not listed, such as 'quote.pdf', gives undefined.
 */
export const drawings: Record<string, { width: number; height: number; svg: string }> = {
  'label-draft-3.png': drawing(
    900,
    1200,
    '#f4efe4',
    `
    <path d="M0 760q150-90 300 0t300 0 300 0v440H0z" fill="#1f5f7a"/><path d="M0 840q150-90 300 0t300 0 300 0v360H0z" fill="#174a60"/>
    <text x="450" y="330" font-size="112" text-anchor="middle" fill="#174a60" font-weight="bold">BRIGHT</text>
    <text x="450" y="450" font-size="112" text-anchor="middle" fill="#174a60" font-weight="bold">WATER</text>
    <text x="450" y="560" font-size="52" text-anchor="middle" fill="#b5544a">cold brew</text>
    <text x="450" y="1110" font-size="40" text-anchor="middle" fill="#f4efe4">330 ml</text>`,
  ),
  'cold-brew-bottle.png': drawing(
    1200,
    900,
    '#dfeaea',
    `
    <rect y="620" width="1200" height="280" fill="#b9cfcf"/><circle cx="930" cy="220" r="110" fill="#f6d58a"/>
    <path d="M540 180h120v140l50 90v370a40 40 0 0 1-40 40H530a40 40 0 0 1-40-40V410l50-90z" fill="#3a2016"/>
    <rect x="490" y="480" width="220" height="200" fill="#f4efe4"/><text x="600" y="600" font-size="44" text-anchor="middle" fill="#174a60">cold brew</text>
    <g fill="#fff" opacity=".8"><rect x="800" y="690" width="90" height="90" rx="12"/><rect x="300" y="720" width="80" height="80" rx="12"/><rect x="870" y="760" width="70" height="70" rx="10"/></g>`,
  ),
  'roast-curve.png': drawing(
    1100,
    700,
    '#ffffff',
    `
    <g stroke="#d8dde2" stroke-width="2"><path d="M100 100h920M100 220h920M100 340h920M100 460h920M100 580h920"/></g>
    <path d="M100 250C180 560 260 470 420 380S760 190 1020 150" fill="none" stroke="#b5544a" stroke-width="8"/>
    <path d="M100 560C200 300 300 260 460 300S800 440 1020 520" fill="none" stroke="#355c7d" stroke-width="6" stroke-dasharray="16 10"/>
    <text x="100" y="60" font-size="34" fill="#2b2320">Roaster 1, house blend</text>
    <g font-size="24" fill="#6b7680"><text x="90" y="640">0:00</text><text x="530" y="640">5:00</text><text x="960" y="640">10:00</text></g>`,
  ),
  'floor-plan.png': drawing(
    1400,
    800,
    '#fbfaf6',
    `
    <g fill="none" stroke="#2b2f38" stroke-width="12"><path d="M80 80h1240v640H860M740 720H80z"/><path d="M980 80v260M980 460v260"/></g>
    <rect x="160" y="150" width="560" height="90" fill="#c98a2b"/><text x="440" y="208" font-size="36" text-anchor="middle" fill="#fff">Counter 5.6 m</text>
    <g fill="#2f6f62"><circle cx="250" cy="480" r="46"/><circle cx="430" cy="600" r="46"/><circle cx="610" cy="480" r="46"/><circle cx="790" cy="580" r="46"/></g>
    <text x="1150" y="240" font-size="34" text-anchor="middle" fill="#2b2f38">Kitchen</text><text x="1150" y="600" font-size="34" text-anchor="middle" fill="#2b2f38">Store</text>`,
  ),
  'bridge.png': drawing(
    1200,
    800,
    '#a9c7dd',
    `
    <rect y="560" width="1200" height="240" fill="#3f6f8c"/><path d="M0 470h1200v36H0z" fill="#4b4f58"/>
    <g stroke="#4b4f58" stroke-width="14"><path d="M300 180v500M900 180v500"/></g>
    <path d="M0 440Q150 400 300 190q300 420 600 0 150 210 300 250" fill="none" stroke="#4b4f58" stroke-width="8"/>
    <g><rect x="120" y="428" width="90" height="44" rx="8" fill="#b5544a"/><rect x="240" y="420" width="130" height="52" rx="8" fill="#f4efe4"/><rect x="400" y="428" width="90" height="44" rx="8" fill="#c98a2b"/><rect x="520" y="428" width="90" height="44" rx="8" fill="#41455f"/><rect x="640" y="418" width="150" height="54" rx="8" fill="#2f6f62"/></g>`,
  ),
  'plantation.png': drawing(
    1600,
    900,
    '#f3c98b',
    `
    <circle cx="1240" cy="240" r="100" fill="#fff1cf"/><path d="M0 520 360 250l300 230 360-300 580 380v340H0z" fill="#7d8f6a"/>
    <path d="M0 640q400-140 800-20t800-20v300H0z" fill="#4f6f46"/>
    <g fill="#2f4d2e"><circle cx="160" cy="730" r="60"/><circle cx="380" cy="700" r="54"/><circle cx="610" cy="740" r="64"/><circle cx="860" cy="715" r="56"/><circle cx="1100" cy="745" r="62"/><circle cx="1360" cy="710" r="58"/></g>
    <g fill="#b3202a"><circle cx="150" cy="720" r="8"/><circle cx="395" cy="690" r="8"/><circle cx="620" cy="750" r="8"/><circle cx="870" cy="700" r="8"/><circle cx="1110" cy="760" r="8"/></g>`,
  ),
};

/**
 * A function declaration on purpose of order: it is hoisted, so `drawings` above can call it while
 * the module loads. As a `const` arrow in this place it would throw there. It also relies on `svg`
 * being defined before `drawings`.
 */
function drawing(width: number, height: number, background: string, content: string) {
  // The size is returned beside the markup, so a reader need not parse it out. The background
  // rectangle has to come first, or it would cover the content.
  return {
    width,
    height,
    svg: svg(width, height, `<rect width="${width}" height="${height}" fill="${background}"/>${content}`),
  };
}

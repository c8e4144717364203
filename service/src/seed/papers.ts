/** A one-page PDF with a few lines of plain text. */
function pdf(lines: string[]): string {
  // Round brackets delimit a PDF string, so they and the backslash are escaped. `T*` moves down by
  // the leading that `TL` sets, and an empty line still gives `() Tj T*`, which leaves a blank
  // row.
  const text = lines.map((line) => `(${line.replace(/[()\\]/g, '\\$&')}) Tj T*`).join('\n');
  const content = `BT /F1 14 Tf 60 780 Td 22 TL\n${text}\nET`;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  let file = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    // Read before the object is appended, so this is where the object starts: the first one at 9,
    // right after the header. `length` counts characters, which equal bytes only while the text is
    // ASCII.
    const place = file.length;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    // An entry of the table has to be exactly 20 bytes long, hence the space before the line
    // break.
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  // Entry 0 heads the free list, so five objects make a size of six.
  const size = objects.length + 1;
  return `${file}xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}trailer << /Size ${size} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`;
}

export const papers: Record<string, { mediaType: string; content: string }> = {
  'quote.pdf': {
    mediaType: 'application/pdf',
    content: pdf([
      'Quote 2207: shop fittings, Harbour Street',
      '',
      'Counter, oak, 5.6 m        86 400 kr',
      'Door and sound insulation  14 000 kr',
      'Assembly                   22 500 kr',
    ]),
  },
  'delivery-prices.pdf': {
    mediaType: 'application/pdf',
    content: pdf([
      'Delivery within the city, from 2 kg',
      '',
      'Up to 10 kg       49 kr',
      'Up to 50 kg      120 kr',
      'Pallet           390 kr',
      'By van before 8  + 80 kr',
    ]),
  },
  'packing-list.txt': {
    mediaType: 'text/plain; charset=utf-8',
    content: '☐ small roaster\n☐ 40 kg house blend\n☐ 600 paper cups\n☐ extension cords\n☐ plasters\n',
  },
};

import { useLayoutEffect, useState } from 'react';
import { PageCode, PageView } from '@/kit/widgets/page_view';

const Page = () => <p>已经到了</p>;

/** Somebody else fetches the code after this place was drawn, and before it has asked for it. */
export function LateCode() {
  const [code] = useState(() => new PageCode(async () => Page));
  useLayoutEffect(() => {
    code.component = Page;
  }, [code]);
  return <PageView code={code} args={undefined} />;
}

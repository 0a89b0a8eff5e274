import { createServer } from 'node:http';

/** Gives out pictures from a process of its own, as a resource host does: neither the host nor the runner waits for it. */
process.once('message', (pictures) => {
  const server = createServer(({ url }, reply) => {
    const content = pictures.get(url);
    reply.writeHead(200, { 'content-type': 'image/webp', 'content-length': content.length }).end(content);
  });
  server.listen(0, '127.0.0.1', () => process.send(`http://127.0.0.1:${server.address().port}`));
});

// A local HTTPS server that stands for the whole internet: the browser sends every host name here,
// and the Host header tells which one it wanted.
import { readFile } from 'node:fs/promises';
import { createServer, type Server } from 'node:https';
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname } from 'node:path';
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { setTimeout as sleep } from 'node:timers/promises';
import { generate } from 'selfsigned';
import { findStandInFile } from './stand-in-files.ts';

export interface StandInRequest {
  method: string;
  url: URL;
  headers: IncomingHttpHeaders;
  body: string;
}

export interface Reply {
  /** A stream shows a page on a slow line. */
  body?: string | Uint8Array | Readable;
  /** Content type; by default what the address' extension says, else HTML. */
  type?: string;
  status?: number;
  headers?: Record<string, string | string[]>;
  /** Milliseconds before the reply is sent. */
  delay?: number;
}

export type Answer = Reply | ((request: StandInRequest) => Reply | Promise<Reply>);

const contentTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.woff2': 'font/woff2',
};

/** A request that carries this cookie is answered as to a reader who is logged in. */
export const logInCookie = 'user_credentials=1';

export class StandInServer {
  #server?: Server;
  readonly #answers = new Map<string, Answer>();
  #requests: StandInRequest[] = [];

  /** Gives the port, which is a free one. */
  async start(): Promise<number> {
    const certificate = await generate([{ name: 'commonName', value: 'stand-in' }]);
    const keys = { key: certificate.private, cert: certificate.cert };
    const server = createServer(keys, (request, response) => {
      this.#serve(request, response).catch((error: unknown) => {
        response.writeHead(500, { 'content-type': 'text/plain' }).end(String(error));
      });
    });
    this.#server = server;
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
    return (server.address() as AddressInfo).port;
  }

  stop(): void {
    this.#server?.close();
    this.#server?.closeAllConnections();
  }

  /** `address` is a host and path; with a query it answers only that query. */
  answer(address: string, answer: Answer): void {
    const { host, pathname, search } = parseAddress(address);
    this.#answers.set(host + pathname + search, answer);
  }

  forget(address: string): void {
    const { host, pathname, search } = parseAddress(address);
    this.#answers.delete(host + pathname + search);
  }

  requestsTo(addressPrefix: string): StandInRequest[] {
    const prefix = parseAddress(addressPrefix).href;
    return this.#requests.filter(({ url }) => url.href.startsWith(prefix));
  }

  forgetRequests(): void {
    this.#requests = [];
  }

  async #serve(incoming: IncomingMessage, response: ServerResponse): Promise<void> {
    const request: StandInRequest = {
      method: incoming.method ?? 'GET',
      url: new URL(`https://${incoming.headers.host}${incoming.url}`),
      headers: incoming.headers,
      body: await text(incoming),
    };
    this.#requests.push(request);
    const reply = await this.#replyTo(request);
    if (reply.delay) await sleep(reply.delay);
    const type = reply.type ?? contentTypes[extname(request.url.pathname)];
    response.writeHead(reply.status ?? 200, {
      'content-type': type ?? 'text/html; charset=utf-8',
      // The browser keeps no page for "Back" that forbids to store it.
      'cache-control': type ? 'no-store' : 'no-cache',
      ...reply.headers,
    });
    if (reply.body instanceof Readable) reply.body.pipe(response);
    else response.end(reply.body);
  }

  async #replyTo(request: StandInRequest): Promise<Reply> {
    const { host, pathname, search } = request.url;
    const answer =
      this.#answers.get(host + pathname + search) ?? this.#answers.get(host + pathname);
    if (answer) return typeof answer === 'function' ? answer(request) : answer;
    return logInOrOut(request) ?? fileReply(request);
  }
}

function parseAddress(address: string): URL {
  return new URL(address.includes('://') ? address : `https://${address}`);
}

/** The reading site's log-in and log-out forms work, so that both views can be seen by hand. */
function logInOrOut({ method, url }: StandInRequest): Reply | undefined {
  if (method !== 'POST' || !/^\/users\/log(in|out)$/.test(url.pathname)) return undefined;
  const lifetime = url.pathname.endsWith('in') ? '' : '; Max-Age=0';
  return {
    status: 303,
    headers: { 'location': '/', 'set-cookie': `${logInCookie}; Path=/${lifetime}` },
  };
}

async function fileReply({ url, headers }: StandInRequest): Promise<Reply> {
  const loggedIn = headers.cookie?.includes(logInCookie) ?? false;
  const file = await findStandInFile(url, loggedIn);
  if (!file) return { status: 404, type: 'text/plain', body: `Nothing stands in for ${url.href}` };
  return { body: await readFile(file), type: contentTypes[extname(file)] };
}

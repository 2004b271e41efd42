"""A small SFTP server with password login: sftp_server.py FOLDER LOGIN PASSWORD

It serves the folder on a free port of this computer, prints the port and the fingerprint of its host key on one line
and then a line for each password that it is sent, and ends with its standard input. After the signal SIGUSR1 it still
takes connections, but gives no file but the index any more.
"""
import asyncio
import os
import signal
import sys

import asyncssh

folder, login, password = sys.argv[1:]


class Server(asyncssh.SSHServer):
    def password_auth_supported(self):
        return True

    def validate_password(self, username, given):
        print("login", flush=True)
        return (username, given) == (login, password)


class Files(asyncssh.SFTPServer):
    stalled = False

    async def open(self, path, flags, attributes):
        while Files.stalled and b"KU_Poly" not in path:
            await asyncio.sleep(0.1)
        return super().open(path, flags, attributes)


async def main():
    asyncio.get_running_loop().add_signal_handler(signal.SIGUSR1, lambda: setattr(Files, "stalled", True))
    key = asyncssh.generate_private_key("ssh-ed25519")
    server = await asyncssh.create_server(
        Server, "127.0.0.1", 0, server_host_keys=[key], allow_scp=False,
        sftp_factory=lambda channel: Files(channel, chroot=os.fsencode(folder)))
    print(server.sockets[0].getsockname()[1], key.get_fingerprint(), flush=True)
    await asyncio.get_running_loop().run_in_executor(None, sys.stdin.read)


asyncio.run(main())
